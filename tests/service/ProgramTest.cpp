#include "tests/support/ServiceDevice.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sqlite3.h>
#include <sstream>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Online
{

namespace
{

int ExitCode(const std::string& options, const std::filesystem::path& output)
{
    return WEXITSTATUS(
        std::system((ServiceProcess::Program() + " " + options + " >'" + output.string() + "' 2>&1").c_str()));
}

int Connect(const RunningService& service)
{
    const int port = std::stoi(service.Address().substr(service.Address().rfind(':') + 1));
    const sockaddr_in place = {AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}, {}};
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    connect(connection, reinterpret_cast<const sockaddr*>(&place), sizeof place);
    return connection;
}

// Sends what may be no whole request, closes its side or waits for more, and returns the first line that comes back.
std::string AnswerTo(const RunningService& service, const std::string& bytes, bool closes = false)
{
    const int connection = Connect(service);
    send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (closes) shutdown(connection, SHUT_WR);
    char answer[4096];
    const ssize_t length = recv(connection, answer, sizeof answer, 0);
    close(connection);
    const std::string text(answer, static_cast<size_t>(std::max<ssize_t>(length, 0)));
    return text.substr(0, text.find('\r'));
}

long MemoryKb(const RunningService& service)
{
    std::istringstream status(ReadFile("/proc/" + std::to_string(service.ProcessId()) + "/status"));
    for (std::string word; status >> word;)
        if (word == "VmHWM:" && status >> word) return std::stol(word);
    return 0;
}

}

TEST(Program, KeepsEverythingWhenItIsKilled)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    phone.Upload("{\"colony\":1}", 0);
    phone.Post("/test/account", {{"account", "Mara"},
                                 {"gold", 77},
                                 {"settler", {{"id", "uma"}, {"displayName", "Uma Vale"}, {"tradeable", true}}}});
    phone.Post("/v1/market", {{"settlerId", "uma"}, {"askingGold", 50}, {"idempotencyKey", "list-1"}});

    for (const int signal : {SIGKILL, SIGTERM, SIGINT, SIGHUP})
    {
        EXPECT_LT(service.End(signal), std::chrono::seconds(1));
        service.Restart();
        Device again(service, "phone");
        again.Token = phone.Token;
        EXPECT_EQ(again.Get("/v1/me").Record["wallet"]["gold"], 76);
        EXPECT_EQ(again.Get("/v1/cloud-save").Record["payload"], "{\"colony\":1}");
        EXPECT_EQ(again.Get("/v1/market").Record["listings"].size(), 1u);
    }
}

TEST(Program, KeepsItsChangesWhenSomebodyLooksIntoTheDatabase)
{
    RunningService service;
    service.End(SIGTERM);
    service.Restart();
    sqlite3* other = nullptr;
    sqlite3_open((service.Data() / "service.sqlite").c_str(), &other);
    EXPECT_EQ(sqlite3_exec(other, "SELECT * FROM accounts", nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(other);

    EXPECT_EQ(Device(service, "phone").Register("Mara").Status, 200);
    service.End(SIGKILL);
    service.Restart();
    EXPECT_EQ(Device(service, "phone").SignIn("Mara").Status, 200);
}

TEST(Program, MovesGoldWholeOrNotAtAllWhenItIsKilled)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    phone.Post("/v1/clans", {{"name", "Pine Hollow"}, {"description", ""}});
    const std::string clan = phone.Get("/v1/clans/mine").Record["clan"]["id"];
    int gold = 1000, bank = 0;
    for (int round = 0; round < 5; ++round)
    {
        std::atomic<int> answers = 0;
        std::thread donations([&] {
            Device device(service, "phone");
            device.Token = phone.Token;
            const auto donate = [&](int i) {
                const std::string key = std::to_string(round) + "-" + std::to_string(i);
                return device.Post("/v1/clans/" + clan + "/donations", {{"amount", 1}, {"idempotencyKey", key}}).Status;
            };
            while (donate(answers) != 0) ++answers;
        });
        // Somewhere between two answers, and a little later in each round.
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (answers < 3 && std::chrono::steady_clock::now() < patience) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::microseconds(300 * round));
        service.End(SIGKILL);
        donations.join();
        service.Restart();

        Device again(service, "phone");
        again.Token = phone.Token;
        const int before = gold;
        gold = again.Get("/v1/me").Record["wallet"]["gold"];
        bank = again.Get("/v1/clans/mine").Record["clan"]["goldBank"];
        EXPECT_LT(gold, before);
        EXPECT_EQ(gold + bank, 1000);
    }
}

TEST(Program, RefusesWrongOptionsAndATakenPort)
{
    RunningService service;
    const std::filesystem::path output = service.Data() / "output", other = service.Data() / "other";
    for (const char* const options : {"", "--data", "--port 0", "--data x --port 70000", "--data x --host 0.0.0.0"})
    {
        EXPECT_EQ(ExitCode(options, output), 2) << options;
        EXPECT_NE(ReadFile(output).find("Usage:"), std::string::npos) << options;
    }

    const std::string port = service.Address().substr(service.Address().rfind(':') + 1);
    EXPECT_EQ(ExitCode("--data '" + other.string() + "' --port " + port, output), 1);
    EXPECT_NE(ReadFile(output).find("in use"), std::string::npos);
}

TEST(Program, KeepsASecondOneOutOfItsFolder)
{
    RunningService service;
    const std::filesystem::path output = service.Data().parent_path() / "output";
    const std::string options = "--port 0 --data '" + service.Data().string() + "'";
    EXPECT_EQ(ExitCode(options, output), 1);
    EXPECT_EQ(ReadFile(output), "An online service is already running with this data folder.\n");
    EXPECT_EQ(Device(service, "phone").Register("Mara").Status, 200);
}

TEST(Program, DoesNothingForARequestThatBreaksOff)
{
    RunningService service;
    // It arrives as a whole record all the same.
    const std::string body =
        R"({"username":"Mara","password":"Winter is 1 long road","email":"a@b.c","displayName":"Mara"})";
    const std::string head = "POST /v1/auth/register HTTP/1.1\r\nHost: x\r\nContent-Length: ";
    const std::string broken = head + std::to_string(body.size() + 1) + "\r\n\r\n" + body;
    AnswerTo(service, broken, true);
    EXPECT_EQ(AnswerTo(service, broken), "HTTP/1.1 400 Bad Request");
    EXPECT_EQ(Device(service, "phone").SignIn("Mara").Status, 401);
    EXPECT_EQ(AnswerTo(service, head + std::to_string(body.size()) + "\r\n\r\n" + body), "HTTP/1.1 200 OK");
}

TEST(Program, OutlivesItsTerminalOnlyWithNohup)
{
    std::signal(SIGHUP, SIG_IGN);
    RunningService service;
    std::signal(SIGHUP, SIG_DFL);
    kill(service.ProcessId(), SIGHUP);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(Device(service, "phone").Get("/v1/client-config").Status, 200);
}

TEST(Program, AnswersAtOnceBesideSilentConnections)
{
    RunningService service;
    const auto start = std::chrono::steady_clock::now();
    std::vector<int> connections;
    for (int i = 0; i < 600; ++i) connections.push_back(Connect(service));
    EXPECT_EQ(Device(service, "phone").Get("/v1/client-config").Status, 200);
    // Also on a busy machine; who waits for the silent ones waits much longer.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    for (const int connection : connections) close(connection);
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
TEST(Program, LetsTheNextOneInWhenSilentConnectionsHaveEnded)
{
    // There is room for the stacks of a hundred threads.
    rlimit before;
    getrlimit(RLIMIT_AS, &before);
    const rlimit little = {1 << 30, before.rlim_max};
    setrlimit(RLIMIT_AS, &little);
    RunningService service;
    setrlimit(RLIMIT_AS, &before);
    std::vector<int> connections;
    for (int i = 0; i < 150; ++i) connections.push_back(Connect(service));
    EXPECT_EQ(Device(service, "phone").Get("/v1/client-config").Status, 200);
    for (const int connection : connections) close(connection);
}
#endif

// Whatever else fills the disk, a few thousand small changes find their place, in the next start as well.
TEST(Program, HasRoomToWriteOnAFullDisk)
{
    RunningService service;
    const auto megabytesForChanges = [&] {
        struct stat status = {};
        stat((service.Data() / "service.sqlite-wal").c_str(), &status);
        return status.st_blocks * 512 >> 20;
    };
    EXPECT_GE(megabytesForChanges(), 5);
    Device(service, "phone").Register("Mara");
    service.End(SIGTERM);
    EXPECT_GE(megabytesForChanges(), 5);
    EXPECT_EQ(std::filesystem::file_size(service.Data() / "service.sqlite-wal"), 0u) << "an older database may follow";
}

TEST(Program, NeedsLittleMemoryForStrangers)
{
    RunningService service;
    const long before = MemoryKb(service);
    std::thread strangers[8];
    for (std::thread& stranger : strangers)
        stranger = std::thread([&] {
            const std::string body(12 << 20, '[');
            Device device(service, "stranger");
            EXPECT_EQ(device.Send("PUT", "/v1/cloud-save", body).Status, 401);
            EXPECT_EQ(device.Send("POST", "/v1/auth/login", body).Status, 413);
        });
    for (std::thread& stranger : strangers) stranger.join();
    EXPECT_LT(MemoryKb(service) - before, 20000);
}

TEST(Program, ReadsNoRecordThatIsTooDeep)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Register("Mara");
    const auto nested = [](int levels) {
        return "{\"displayName\":\"Mara\",\"publicColony\":{\"password\":" + std::string(levels - 2, '[') +
               std::string(levels - 2, ']') + "}}";
    };
    EXPECT_EQ(phone.Send("PUT", "/v1/me/profile", nested(32)).Status, 200);
    for (const int levels : {33, 30000}) EXPECT_EQ(phone.Send("PUT", "/v1/me/profile", nested(levels)).Status, 400);
    EXPECT_EQ(phone.Send("PUT", "/v1/cloud-save", "{\"token\":" + std::string(5 << 20, '[')).Status, 400);
    EXPECT_EQ(phone.Get("/v1/me").Status, 200);
}

TEST(Program, KeepsSecretsOutOfItsLogAndFiles)
{
    // Whoever starts it may let everybody read new files, or have unpacked the old ones like that.
    const mode_t before = umask(0);
    RunningService service;
    const std::filesystem::path outbox = service.Data() / "outbox";
    service.End(SIGTERM);
    std::filesystem::permissions(outbox, std::filesystem::perms::all);
    service.Restart();
    umask(before);
    Device phone(service, "phone");
    phone.Register("Mara");
    phone.SignIn("Mara");
    const Json handOff = phone.Post("/v1/auth/device/start").Record;
    phone.Post("/v1/auth/device/status", {{"requestId", handOff["requestId"]}});
    phone.Get("/verify?token=0123456789");
    std::string kept = phone.Post("/v1/auth/password-reset/request", {{"account", "Mara"}}).Text;
    const std::string resetLink = service.MailedLink();
    EXPECT_EQ(phone.Get(resetLink).Status, 200);

    kept += phone.Get("/test/requests").Text;
    EXPECT_NE(service.Log().find("GET /verify 410"), std::string::npos);
    kept += service.Log();
    service.End(SIGTERM);
    for (const auto& file : std::filesystem::recursive_directory_iterator(service.Data()))
    {
        struct stat status;
        stat(file.path().c_str(), &status);
        EXPECT_EQ(status.st_mode & 077, 0u) << file.path();
        if (file.is_regular_file() && file.path().parent_path() != outbox) kept += ReadFile(file.path());
    }
    for (const std::string& secret :
         {std::string(Device::Password), phone.Token, handOff["requestId"].get<std::string>(),
          std::string("0123456789"), resetLink.substr(resetLink.find('=') + 1)})
        EXPECT_EQ(kept.find(secret), std::string::npos) << secret;
}

TEST(Program, AnswersNoHookUnlessItIsTested)
{
    RunningService service(std::vector<std::string>{});
    Device phone(service, "phone");
    for (const char* const path : {"/test/answer", "/test/config", "/test/account", "/test/reset", "/test/lease"})
        EXPECT_EQ(phone.Post(path).Status, 404) << path;
    EXPECT_EQ(phone.Get("/test/requests").Status, 404);
}

TEST(Program, ChecksVersionTokenBodyAndRightsInThisOrder)
{
    RunningService service;
    Device phone(service, "phone");
    phone.Post("/test/config", {{"minimumVersionCode", 321}, {"message", "Please update."}});
    EXPECT_EQ(phone.Get("/v1/client-config").Status, 200);
    const Reply outdated = phone.Put("/v1/me/profile", {{"misspelt", 1}});
    EXPECT_EQ(outdated.Status, 426);
    EXPECT_EQ(outdated.Message(), "Please update.");

    phone.VersionCode = "321";
    EXPECT_EQ(phone.Put("/v1/me/profile", {{"misspelt", 1}}).Status, 401);
    phone.Register("Mara");
    const struct
    {
        const char *Path, *Body;
        int Status;
    } cases[] = {
        {"/v1/clans/other/messages", "{\"mesage\":\"\"}", 400},
        {"/v1/clans/other/messages", "{\"message\":1}", 400},
        {"/v1/clans/other/messages", "[1]", 400},
        {"/v1/clans/other/messages", "{", 400},
        {"/v1/clans/other/messages", "{\"message\":\"\"}", 403},
        {"/v1/clans/a/b/messages", "{}", 404},
        {"/v1/nothing", "{}", 404},
    };
    for (const auto& [path, body, status] : cases)
        EXPECT_EQ(phone.Send("POST", path, body).Status, status) << path << body;
    EXPECT_EQ(phone.Post("/v1/tickets", {{"message", std::string(65 << 10, 'x')}}).Status, 413);

    // Each on a new connection. A busy machine prepares so much text for seconds, and the service ends a silent one.
    const auto upload = [&](const std::string& payload) {
        Device again(service, "phone");
        again.VersionCode = phone.VersionCode;
        again.Token = phone.Token;
        return again.Upload(payload, 0).Status;
    };
    EXPECT_EQ(upload(std::string((16 << 20) + 1, 'x')), 413);
    EXPECT_EQ(upload(std::string(16 << 20, '\n')), 200);
}

}
