/*
 * Keeps a model of the data folder in which a file's text and its name reach the device
 * separately. The watcher is told of a change before it happens, so each call first completes the
 * previous change from what is now on the disk, records every state possible at that point, and
 * then notes the next one. TakeStates does the same for the last change, which no later call would
 * complete. Restore puts a recorded state on the disk, for a test to start from.
 */
#include "tests/game/save/DiskRecorder.h"

#include "engine/data/Files.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Vantreth
{
using Engine::Files;

namespace
{
std::string NameOf(const std::string& path) { return std::filesystem::path(path).filename().string(); }
}

DiskRecorder::DiskRecorder(const std::string& unsynced)
{
    for (const auto& entry : std::filesystem::directory_iterator(Files::Folder()))
    {
        const std::string text = Files::ReadText(entry.path().string());
        current[NameOf(entry.path().string())] =
            std::make_shared<Content>(Content{text, entry.path() == unsynced ? "" : text});
    }
    // Only the names are copied. Both folders point to the same contents, so syncing a file later
    // shows in each of them.
    synced = current;
    Files::SetWatcher([this](Files::Change next, const std::string& nextPath, const std::string& nextTo) {
        FinishChange();
        Record(states);
        change = static_cast<int>(next);
        path = nextPath;
        to = nextTo;
    });
}

// The watcher holds a pointer to this recorder and must not outlive it.
DiskRecorder::~DiskRecorder() { Files::SetWatcher({}); }

void DiskRecorder::FinishChange()
{
    if (change < 0) return;
    const std::string name = NameOf(path);
    switch (static_cast<Files::Change>(change))
    {
    case Files::Change::Write:
        if (!current.contains(name))
        {
            unsyncedNames.push_back({"", name, std::make_shared<Content>()});
            Apply(unsyncedNames.back(), current);
        }
        // Truncated at once, while the new text may never arrive.
        *current[name] = {Files::ReadText(path), ""};
        break;
    case Files::Change::Sync:
        // Syncing a file secures its text but not its name. Only syncing the folder makes new,
        // changed and deleted names last.
        if (path != Files::Folder()) current[name]->Synced = current[name]->Written;
        else
        {
            synced = current;
            unsyncedNames.clear();
        }
        break;
    case Files::Change::Rename:
        unsyncedNames.push_back({name, NameOf(to), current[name]});
        Apply(unsyncedNames.back(), current);
        break;
    case Files::Change::Delete:
        unsyncedNames.push_back({name, "", current[name]});
        Apply(unsyncedNames.back(), current);
        break;
    default: ADD_FAILURE() << "This change is not recorded.";
    }
}

void DiskRecorder::Apply(const NameChange& change, Folder& folder)
{
    const auto removed = folder.find(change.Removed);
    // When an earlier change was left out of the selection, the name may be missing or belong to
    // another file, which must stay. A rename whose new file never got its first name still adds
    // the second one.
    if (removed != folder.end() && removed->second == change.File) folder.erase(removed);
    if (!change.Added.empty()) folder[change.Added] = change.File;
}

DiskRecorder::State DiskRecorder::AfterPowerCut(const Folder& folder)
{
    State state;
    for (const auto& [name, content] : folder) state[name] = content->Synced;
    return state;
}

void DiskRecorder::Record(std::set<State>& found) const
{
    State whole;
    for (const auto& [name, content] : current) whole[name] = content->Written;
    // This is what remains if only the program ends: everything written is there, synced or not.
    found.insert(whole);
    if (change == static_cast<int>(Files::Change::Write))
    {
        std::string& text = whole[NameOf(path)];
        text.resize(text.size() / 2);
        found.insert(whole);
    }

    // Each bit stands for one unsynced name, so three of them give eight folders, from none kept
    // to all. The kept ones are applied in their original order. The shift needs fewer than 32
    // names between two syncs of the folder.
    for (unsigned selection = 0; selection < 1u << unsyncedNames.size(); ++selection)
    {
        Folder folder = synced;
        for (std::size_t i = 0; i < unsyncedNames.size(); ++i)
            if (selection >> i & 1) Apply(unsyncedNames[i], folder);
        found.insert(AfterPowerCut(folder));
    }
}

std::set<DiskRecorder::State> DiskRecorder::TakeStates(std::set<State>* atEnd)
{
    // Stopping the watcher first keeps later work out of the result. The states are moved out at
    // the end, so a recording can be taken only once.
    Files::SetWatcher({});
    FinishChange();
    change = -1;
    Record(states);
    if (atEnd) Record(*atEnd);
    return std::move(states);
}

void DiskRecorder::Restore(const State& state, const std::string& folder)
{
    // Whatever the folder held is deleted, with all its subfolders.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    for (const auto& [name, text] : state) Files::WriteText(folder + '/' + name, text);
}
}
