#include "engine/data/Http.h"
#include "game/online/OnlineShared.h"

// The one way to the service.
namespace Vantreth
{
namespace
{
std::string ExtractError(const std::string& body, const std::string& fallback)
{
    OnlineErrorEnvelope envelope;
    ReadJson(body, envelope);
    if (!IsBlank(envelope.error.message)) return envelope.error.message;
    return IsBlank(fallback) ? "The online service did not respond." : fallback;
}
}

Routine VantrethOnlineSystem::Send(const char* method, std::string path, std::string body, bool authenticated,
                                   OnlineHttpResult& result, bool keepsBusy)
{
    result = {};
    if (IsRestartPending())
    {
        result.Message = OnlineSentences::Restart;
        co_return;
    }

    HttpRequest request;
    request.Method = method;
    request.Address = serverUrl + path;
    request.AllowPlainHttp = UsesServiceOption();
    if (!body.empty())
    {
        request.Headers.emplace_back("Content-Type", "application/json");
        request.Body = std::move(body);
    }
    if (authenticated && !IsBlank(sessionToken))
        request.Headers.emplace_back("Authorization", "Bearer " + sessionToken);
    request.Headers.emplace_back("X-Vantreth-Platform", "android");
    request.Headers.emplace_back("X-Vantreth-Version-Code", std::to_string(ClientVersionCode));
    request.Headers.emplace_back("X-Vantreth-Device-Id", installationId);

    HttpAnswer answer;
    {
        int unnoticed = 0;
        const RunningRequest running(keepsBusy ? runningRequests : unnoticed);
        answer = co_await HttpCall(std::move(request));
    }
    result.Success = answer.Outcome == HttpOutcome::Success;
    result.Status = answer.Status;
    result.Body = std::move(answer.Body);
    if (result.Success)
    {
        if (authenticated) hasSessionExpired = false;
        co_return;
    }
    result.Message = ExtractError(result.Body, answer.Error);

    // Whoever asked finds the state as it now is.
    if (result.Status == 426)
    {
        updateRequired = true;
        SetState(OnlineConnectionState::UpdateRequired, result.Message, Gates::CloseBoth);
    }
    else if (authenticated && result.Status == 401)
    {
        hasSessionExpired = true;
        const bool isColonyOpen = IsBootComplete();
        if (isColonyOpen) result.Message = OnlineSentences::SessionExpired;
        SetState(OnlineConnectionState::Offline,
                 isColonyOpen ? result.Message : "Your session expired. Sign in again to continue.",
                 Gates::CloseAccount);
    }
    else if (authenticated && answer.Outcome == HttpOutcome::ConnectionError)
        SetState(OnlineConnectionState::Offline, "Connection lost. Your colony is paused until you reconnect.",
                 Gates::CloseAccount);
}
}
