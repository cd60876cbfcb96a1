#include "service/Hooks.h"

#include <initializer_list>

namespace Online
{

namespace
{

constexpr size_t NotedRequests = 1000;
constexpr const char* Blanked = "***";

bool Matches(const Hooks::PreparedAnswer& answer, const Call& call)
{
    if (answer.Method != call.Method) return false;
    const std::string& path = answer.Path.find('?') == std::string::npos ? call.Path : call.Target;
    if (answer.Path.ends_with('*')) return path.starts_with(answer.Path.substr(0, answer.Path.size() - 1));
    return path == answer.Path;
}

std::string BlankForm(std::string text)
{
    for (const char* const name : {"password=", "token="})
    {
        const size_t start = text.find(name);
        if (start == text.npos) continue;
        const size_t value = start + std::string(name).size();
        text.replace(value, text.find('&', value) - value, Blanked);
    }
    return text;
}

// The text stays as it was received unless it holds a secret.
std::string BlankBody(const std::string& text)
{
    if (text.find("password") == text.npos && text.find("requestId") == text.npos && text.find("token") == text.npos)
        return text;
    Json record = ParseRecord(text);
    if (!record.is_object()) return BlankForm(text);
    bool isSecret = false;
    for (const char* const name : {"password", "requestId", "token"})
    {
        if (!record.contains(name)) continue;
        record[name] = Blanked;
        isSecret = true;
    }
    return isSecret ? record.dump(-1, ' ', false, Json::error_handler_t::replace) : text;
}

}

void Hooks::Prepare(const PreparedAnswer& answer)
{
    const std::lock_guard lock(mutex);
    prepared.push_back(answer);
}

std::optional<Hooks::PreparedAnswer> Hooks::Take(const Call& call)
{
    const std::lock_guard lock(mutex);
    for (auto answer = prepared.begin(); answer != prepared.end(); ++answer)
    {
        if (!Matches(*answer, call)) continue;
        const PreparedAnswer taken = *answer;
        if (answer->Times == 1) prepared.erase(answer);
        else if (answer->Times > 1) --answer->Times;
        return taken;
    }
    return std::nullopt;
}

void Hooks::ClearPrepared()
{
    const std::lock_guard lock(mutex);
    prepared.clear();
}

void Hooks::Note(const Call& call, const std::string& userName)
{
    Json request = {{"method", call.Method},          {"path", BlankForm(call.Target)}, {"platform", call.Platform},
                    {"version", call.Version},        {"deviceId", call.DeviceId},      {"account", userName},
                    {"body", BlankBody(call.RawBody)}};
    const std::lock_guard lock(mutex);
    noted.push_back(std::move(request));
    if (noted.size() > NotedRequests) noted.pop_front();
}

Json Hooks::Noted() const
{
    const std::lock_guard lock(mutex);
    return {{"requests", noted}};
}

void Hooks::ClearNoted()
{
    const std::lock_guard lock(mutex);
    noted.clear();
}

}
