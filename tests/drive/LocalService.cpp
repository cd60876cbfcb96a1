#include "tests/drive/LocalService.h"

#include <csignal>
#include <cstdio>
#include <curl/curl.h>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

void StartLocalService(Settings& settings, const std::string& port)
{
    if (!settings.Service.empty()) return;
    const std::filesystem::path program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "vantreth-service";
    const std::string folder = settings.Data + "/service";
    const std::string log = settings.Data + "/service.log";

    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("No pipe can be opened.");
    const pid_t process = fork();
    if (process == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // An interrupt from the keyboard ends the game, and the game then ends the service.
        setpgid(0, 0);
        dup2(output[1], STDOUT_FILENO);
        dup2(open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600), STDERR_FILENO);
        execl(program.c_str(), program.c_str(), "--data", folder.c_str(), "--port", port.c_str(), "--test", nullptr);
        _exit(127);
    }
    close(output[1]);
    FILE* const lines = fdopen(output[0], "r");
    char line[256] = "";
    const bool hasStarted = std::fgets(line, sizeof line, lines);
    std::fclose(lines);
    if (!hasStarted) throw std::runtime_error("The online service did not start; " + log + " may say why.");

    settings.Service = std::string(line).substr(0, std::string_view(line).find('\n'));
    settings.ServiceProcess = process;
}

void EndLocalService(Settings& settings)
{
    if (settings.ServiceProcess == 0) return;
    kill(settings.ServiceProcess, SIGTERM);
    waitpid(settings.ServiceProcess, nullptr, 0);
    settings.ServiceProcess = 0;
}

void SetServiceClock(const Settings& settings, std::int64_t utc)
{
    if (settings.ServiceProcess == 0) return;
    const std::string address = settings.Service + "/test/config";
    const std::string body = "{\"utc\":" + std::to_string(utc) + "}";
    CURL* const request = curl_easy_init();
    curl_slist* const headers = curl_slist_append(nullptr, "Content-Type: application/json");
    curl_easy_setopt(request, CURLOPT_URL, address.c_str());
    curl_easy_setopt(request, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(request, CURLOPT_POSTFIELDS, body.c_str());
    curl_easy_setopt(request, CURLOPT_TIMEOUT, 20L);
    curl_easy_setopt(request, CURLOPT_FAILONERROR, 1L);
    const curl_write_callback ignore = [](char*, std::size_t size, std::size_t count, void*) { return size * count; };
    curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, ignore);
    const CURLcode outcome = curl_easy_perform(request);
    curl_slist_free_all(headers);
    curl_easy_cleanup(request);
    if (outcome != CURLE_OK) throw std::runtime_error("The online service does not answer.");
}
