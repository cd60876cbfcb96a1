#pragma once

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <thread>

namespace Online
{

// The copy that lies beside the database: whole, checked, and never written to. Whole colonies are in it, so a thread
// of its own makes each new one, and nobody waits for that.
class DatabaseCopy
{
public:
    // Before the database is opened. If that is missing, empty, older than the last account or damaged, what is left of
    // it is set aside, and the copy's content takes its place. Throws when the copy is damaged as well, or when nobody
    // can tell just now: then either may be as good as ever, and all stays as it is.
    explicit DatabaseCopy(const std::filesystem::path& database);

    // Soon there is a copy of all that the database holds by now. When none can be made, the earlier one stays.
    void Renew();
    // The same at once, for the last time.
    void Finish();

private:
    // Says whether the copy was fit for it.
    bool ReplaceDatabase() const;
    void SetDatabaseAside() const;
    void KeepUp(const std::stop_token& end);
    void Make() const;

    const std::filesystem::path database, copy;
    std::mutex mutex;
    std::condition_variable_any changed;
    bool isDue = false;
    std::jthread worker{[this](const std::stop_token& end) { KeepUp(end); }};
};

}
