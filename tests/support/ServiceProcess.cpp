/*
 * Runs the service as a child process and waits on a pipe for the first line it prints, which
 * becomes its Address. Start also keeps the process number, which End signals, waits for and sets
 * back to 0, so that a second End does nothing.
 */
#include "tests/support/ServiceProcess.h"

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Online
{
std::string ServiceProcess::Program()
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "vantreth-service";
}

ServiceProcess ServiceProcess::Start(const std::vector<std::string>& options, const std::filesystem::path& log)
{
    std::vector<std::string> texts = options;
    texts.insert(texts.begin(), Program());
    std::vector<char*> arguments;
    // These pointers lead into the strings, so texts must not change before execv.
    for (std::string& text : texts) arguments.push_back(text.data());
    arguments.push_back(nullptr);

    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("No pipe can be opened.");
    const pid_t process = fork();
    if (process == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        // An interrupt from the keyboard ends the program that started it, which then ends the service.
        setpgid(0, 0);
        // The copy made by dup2 survives execv, while both original ends close there.
        dup2(output[1], STDOUT_FILENO);
        dup2(open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600), STDERR_FILENO);
        execv(arguments[0], arguments.data());
        _exit(127);
    }
    // With this end still open, fgets would wait forever for a child that died silently.
    close(output[1]);
    FILE* const lines = fdopen(output[0], "r");
    char line[256] = "";
    const bool hasStarted = std::fgets(line, sizeof line, lines);
    std::fclose(lines);
    if (!hasStarted) throw std::runtime_error("The online service did not start; " + log.string() + " may say why.");
    return {std::string(line).substr(0, std::string_view(line).find('\n')), process};
}

void ServiceProcess::End(int signal)
{
    if (Id == 0) return;
    kill(Id, signal);
    waitpid(Id, nullptr, 0);
    Id = 0;
}
}
