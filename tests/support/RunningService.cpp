#include "tests/support/RunningService.h"

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <fstream>
#include <openssl/evp.h>
#include <sstream>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Online
{

RunningService::RunningService(const std::vector<std::string>& options)
{
    folder = std::filesystem::temp_directory_path() / "vantreth-service-XXXXXX";
    std::string pattern = folder;
    folder = mkdtemp(pattern.data());
    data = folder / "data";
    Restart(options);
}

RunningService::~RunningService()
{
    End(SIGKILL);
    std::filesystem::remove_all(folder);
}

std::string RunningService::Program()
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "vantreth-service";
}

std::string RunningService::Log() const { return ReadFile(folder / "log"); }

void RunningService::Restart(const std::vector<std::string>& options)
{
    std::vector<std::string> texts = {Program(), "--data", data, "--port", "0"};
    texts.insert(texts.end(), options.begin(), options.end());
    std::vector<char*> arguments;
    for (std::string& text : texts) arguments.push_back(text.data());
    arguments.push_back(nullptr);

    int output[2];
    if (pipe(output) != 0) throw std::runtime_error("No pipe can be opened.");
    process = fork();
    if (process == 0)
    {
        // A test that crashes ends nothing itself.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(output[1], STDOUT_FILENO);
        dup2(open((folder / "log").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600), STDERR_FILENO);
        execv(arguments[0], arguments.data());
        _exit(127);
    }
    close(output[1]);
    FILE* const lines = fdopen(output[0], "r");
    char line[256] = "";
    const bool hasStarted = fgets(line, sizeof line, lines);
    fclose(lines);
    if (!hasStarted) throw std::runtime_error("The service did not start:\n" + Log());
    address = std::string(line).substr(0, std::string(line).find('\n'));
}

std::chrono::milliseconds RunningService::End(int signal)
{
    if (process == 0) return {};
    const auto start = std::chrono::steady_clock::now();
    kill(process, signal);
    waitpid(process, nullptr, 0);
    process = 0;
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
}

Device::Device(const RunningService& service, const std::string& id)
    : id(id), client(std::make_unique<httplib::Client>(service.Address()))
{
    client->set_keep_alive(true);
    client->set_tcp_nodelay(true);
    client->set_read_timeout(20);
}

Reply Device::Send(const std::string& method, const std::string& path, const std::string& body)
{
    httplib::Request request;
    request.method = method;
    request.path = path;
    request.headers = {
        {"X-Vantreth-Platform", "android"}, {"X-Vantreth-Version-Code", VersionCode}, {"X-Vantreth-Device-Id", id}};
    if (!Token.empty()) request.set_header("Authorization", "Bearer " + Token);
    if (!body.empty()) request.set_header("Content-Type", "application/json");
    request.body = body;

    const httplib::Result result = client->send(request);
    if (!result) return {};
    return {result->status, Json::parse(result->body, nullptr, false), result->body};
}

Reply Device::Register(const std::string& name)
{
    const Reply reply = Post(
        "/v1/auth/register",
        {{"username", name}, {"password", Password}, {"email", name + "@frontier.example"}, {"displayName", name}});
    if (reply.Status == 200) Token = reply.Record["token"];
    return reply;
}

Reply Device::SignIn(const std::string& name, const std::string& password)
{
    const Reply reply =
        Post("/v1/auth/login", {{"username", name}, {"password", password}, {"email", ""}, {"displayName", name}});
    if (reply.Status == 200) Token = reply.Record["token"];
    return reply;
}

Reply Device::Upload(const std::string& payload, int expectedRevision, long long sequence)
{
    return Put("/v1/cloud-save", {{"payload", payload},
                                  {"sequence", sequence},
                                  {"expectedRevision", expectedRevision},
                                  {"checksum", Checksum(payload)}});
}

std::string ReadFile(const std::filesystem::path& file)
{
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

std::string Checksum(const std::string& text)
{
    unsigned char digest[32];
    EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_sha256(), nullptr);
    std::ostringstream hex;
    for (const int byte : digest) hex << "0123456789abcdef"[byte >> 4] << "0123456789abcdef"[byte & 15];
    return hex.str();
}

}
