/*
 * Keeps the preferences in memory as a list that All loads from preferences.json on first use and
 * again whenever the path changes. Getters and setters work on that list alone. Flush turns it
 * into text at once and hands this to Store, which replaces the file through a temporary one.
 */
#include "engine/data/Preferences.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace Engine
{
namespace
{
struct StoredInteger
{
    int Value = 0;

    JSON_FIELDS(StoredInteger, Value)
};

struct StoredText
{
    std::string Value;

    JSON_FIELDS(StoredText, Value)
};

// Holds the one kind or the other.
struct Preference
{
    std::string Key;
    // The setters clear the other kind, so a key changes its kind with the value last set.
    std::optional<StoredInteger> Integer;
    std::optional<StoredText> Text;

    JSON_FIELDS(Preference, Key, Integer, Text)
};

struct PreferenceFile
{
    std::vector<Preference> Preferences;

    JSON_FIELDS(PreferenceFile, Preferences)
};

PreferenceFile stored;
// The file that the values were read from; another data folder has others.
std::string storedPath;
// What lies there could not be understood, but perhaps somebody can: the next Flush must not replace it. It is the
// thread for files that looks at this, and nobody writes it while there is a Flush under way.
bool isStoredFileUnclear = false;

std::string ReadPatiently(const std::string& path)
{
    StartPatience patience;
    while (true)
    {
        try
        {
            return Files::ReadText(path);
        }
        catch (const FileError& error)
        {
            // A missing file is thrown on at once, since waiting would not help and All takes it
            // for an empty list.
            if (error.IsMissing() || !patience.AllowsAnotherTry()) throw;
        }
    }
}

std::vector<Preference>& All()
{
    const std::string path = Files::PathOf("preferences.json");
    if (path == storedPath) return stored.Preferences;

    // A Flush under way may still use isStoredFileUnclear and the files, so it must end before
    // either is touched here.
    FileThread::WaitForAll();
    // Set before reading, so that a failed read is not repeated at every access.
    storedPath = path;
    stored = {};
    std::string failure;
    try
    {
        failure = ReadJson(ReadPatiently(path), stored).Error;
    }
    catch (const FileError& error)
    {
        if (!error.IsMissing()) failure = error.what();
    }
    isStoredFileUnclear = !failure.empty();
    if (isStoredFileUnclear) LogWarning("The stored preferences could not be read: " + failure);
    return stored.Preferences;
}

// The pointer leads into the vector, so adding, deleting or loading anew makes it invalid.
Preference* Find(std::string_view key)
{
    std::vector<Preference>& all = All();
    const auto found = std::find_if(all.begin(), all.end(), [&](const Preference& one) { return one.Key == key; });
    return found == all.end() ? nullptr : &*found;
}

Preference& FindOrAdd(std::string_view key)
{
    if (Preference* found = Find(key)) return *found;
    return All().emplace_back(Preference{std::string(key), {}, {}});
}

bool Store(const std::string& path, const std::string& text)
{
    const std::string pending = path + ".tmp";
    try
    {
        Files::WriteText(pending, text);
        // Comes after the new text is written: if that fails, the unclear file still lies in its
        // place. The mark is cleared only once setting aside has worked, so a failure there leaves
        // it for the next Flush.
        if (isStoredFileUnclear && Files::Exists(path)) Files::SetAside(path);
        isStoredFileUnclear = false;
        Files::Rename(pending, path);
        Files::SyncFolder();
        return true;
    }
    catch (const FileError& error)
    {
        LogWarning(std::string("The preferences could not be stored: ") + error.what());
        return false;
    }
}
}

bool Preferences::Has(std::string_view key) { return Find(key) != nullptr; }

int Preferences::GetInteger(std::string_view key, int otherwise)
{
    const Preference* found = Find(key);
    return found && found->Integer ? found->Integer->Value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise)
{
    const Preference* found = Find(key);
    return found && found->Text ? found->Text->Value : std::string(otherwise);
}

void Preferences::SetInteger(std::string_view key, int value)
{
    Preference& preference = FindOrAdd(key);
    preference.Integer = StoredInteger{value};
    preference.Text.reset();
}

void Preferences::SetText(std::string_view key, std::string_view value)
{
    Preference& preference = FindOrAdd(key);
    preference.Text = StoredText{std::string(value)};
    preference.Integer.reset();
}

void Preferences::Delete(std::string_view key)
{
    std::erase_if(All(), [&](const Preference& one) { return one.Key == key; });
}

FileCall<bool> Preferences::Flush()
{
    // Loads first if need be, so that storedPath and stored belong to the current folder. The call
    // owns copies of both path and text, and later changes do not reach it.
    All();
    return FileCall([path = storedPath, text = WriteJson(stored, JsonLayout::Indented)] { return Store(path, text); });
}
}
