/*
 * Speaks JSON over HTTP to the online service. The calls for a single verb or an account all end
 * in Send, which adds the device's headers and its token and turns whatever comes back into a
 * Reply. A successful Register or SignIn stores the token that Send then attaches to later
 * requests, so one of them comes before calls that need an account.
 */
#include "tests/support/ServiceDevice.h"

#include <openssl/evp.h>
#include <sstream>

namespace Online
{
Device::Device(const std::string& address, const std::string& id)
    : id(id), client(std::make_unique<httplib::Client>(address))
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
    // Without any response, as after a time-out, Status stays 0 and Record is null.
    if (!result) return {};
    // Parsing does not throw: a body that is not JSON gives a discarded Record, and Text still
    // holds it.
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
    // A refused attempt leaves the earlier token in use.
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

std::string Checksum(const std::string& text)
{
    unsigned char digest[32];
    EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_sha256(), nullptr);
    std::ostringstream hex;
    // The high half comes first: 175 gives 10 and 15, so "af". Small bytes keep their zero, which
    // makes 64 characters in all.
    for (const int byte : digest) hex << "0123456789abcdef"[byte >> 4] << "0123456789abcdef"[byte & 15];
    return hex.str();
}

}
