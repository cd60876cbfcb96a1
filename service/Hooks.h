#pragma once

#include "service/Call.h"

#include <chrono>
#include <deque>
#include <list>
#include <mutex>
#include <optional>
#include <string>

namespace Online
{

// What a developer has laid in wait for the coming requests, and what came in lately. All of it is kept in memory only.
class Hooks
{
public:
    struct PreparedAnswer
    {
        std::string Method, Path;
        // 0 stays until it is cleared.
        int Times = 1;
        std::chrono::milliseconds Delay{0};
        // The real work is done first, so that only its answer is lost.
        bool CarriesOut = false;
        // Without one the real answer follows after the delay.
        std::optional<Answer> Reply;
    };

    void Prepare(const PreparedAnswer& answer);
    std::optional<PreparedAnswer> Take(const Call& call);
    void ClearPrepared();

    void Note(const Call& call, const std::string& userName);
    Json Noted() const;
    void ClearNoted();

private:
    mutable std::mutex mutex;
    std::list<PreparedAnswer> prepared;
    std::deque<Json> noted;
};

}
