#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace Vantreth
{
// Watches the private data folder while something writes there, and tells every state in which the folder could be
// found if the program or the power had ended at any moment: after each single change, with a file half written, with
// everything lost that was never synced, and with any selection of the unsynced names kept.
class DiskRecorder
{
public:
    using State = std::map<std::string, std::string>;

    // The named file was written by a program that ended before it was on the device.
    explicit DiskRecorder(const std::string& unsynced = {});
    ~DiskRecorder();

    // Ends the recording. The states at the end are those that can be found after the work.
    std::set<State> TakeStates(std::set<State>* atEnd = nullptr);
    // Makes an empty folder hold that state and nothing else.
    static void Restore(const State& state, const std::string& folder);

private:
    struct Content
    {
        std::string Written;
        std::string Synced;
    };
    using Folder = std::map<std::string, std::shared_ptr<Content>>;

    // A change of the folder's names that is not synced yet.
    struct NameChange
    {
        std::string Removed;
        std::string Added;
        std::shared_ptr<Content> File;
    };

    void FinishChange();
    void Record(std::set<State>& states) const;
    static void Apply(const NameChange& change, Folder& folder);
    static State AfterPowerCut(const Folder& folder);

    Folder current;
    Folder synced;
    std::vector<NameChange> unsyncedNames;
    std::set<State> states;

    int change = -1;
    std::string path;
    std::string to;
};
}
