/*
 * Answers HTTP requests over a loopback socket and keeps each complete request for the test to
 * read. One background thread accepts, serves and closes the connections in turn and runs the
 * answerer itself, so a slow answerer holds up the next client. The mutex guards the list of
 * requests, which the test's thread reads too.
 */
#include "tests/support/TinyHttpServer.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Engine
{
TinyHttpServer::TinyHttpServer(Answerer answer) : answer(std::move(answer)), listener(socket(AF_INET, SOCK_STREAM, 0))
{
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    // Port 0, left by the zeroed address, lets the system pick a free one; getsockname reads it
    // back.
    bind(listener, reinterpret_cast<sockaddr*>(&address), length);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    port = ntohs(address.sin_port);
    listen(listener, 8);
    thread = std::thread([this] { Run(); });
}

TinyHttpServer::~TinyHttpServer()
{
    // Wakes the thread from accept, whose failure ends Run. The descriptor is closed only after
    // the join, when the thread no longer uses it.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::vector<std::string> TinyHttpServer::Requests()
{
    const std::lock_guard lock(mutex);
    return requests;
}

std::string TinyHttpServer::Answer(const std::string& status, const std::string& body, const std::string& headers)
{
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
           headers + "\r\n" + body;
}

void TinyHttpServer::Run()
{
    while (true)
    {
        const int connection = accept(listener, nullptr, nullptr);
        if (connection < 0) return;
        Serve(connection);
        close(connection);
    }
}

void TinyHttpServer::Serve(int connection)
{
    std::string request;
    std::size_t expected = 0;
    while (expected == 0 || request.size() < expected)
    {
        char buffer[65536];
        const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
        if (count <= 0) return;
        request.append(buffer, static_cast<std::size_t>(count));

        const std::size_t body = request.find("\r\n\r\n");
        if (expected != 0 || body == std::string::npos) continue;
        const std::size_t length = request.find("Content-Length: ");
        expected = body + 4;
        // Without the header, length is npos and only the head is awaited. With body at 100 and a
        // length of 20, 124 bytes are.
        if (length < body) expected += std::strtoul(request.c_str() + length + 16, nullptr, 10);
    }
    {
        const std::lock_guard lock(mutex);
        requests.push_back(request);
    }

    std::string_view left;
    const std::string text = answer(request);
    for (left = text; !left.empty();)
    {
        const ssize_t count = send(connection, left.data(), left.size(), MSG_NOSIGNAL);
        if (count <= 0) return;
        left.remove_prefix(static_cast<std::size_t>(count));
    }
    // Closing with unread bytes could reset the connection and lose the end of the answer, so the
    // client closes first.
    shutdown(connection, SHUT_WR);
    char rest;
    while (recv(connection, &rest, 1, 0) > 0) continue;
}
}
