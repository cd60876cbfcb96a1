#include "game/save/SaveFiles.h"

#include "engine/data/Files.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"

#include <algorithm>
#include <deque>

namespace Vantreth
{
namespace
{
struct VerifiedText
{
    std::string Text;
    std::int64_t Sequence;
    std::int64_t SavedUnix;
};

// The primary, both backups and the text being written.
constexpr std::size_t MostVerifiedTexts = 4;
std::deque<VerifiedText> verifiedTexts;

const VerifiedText* FindVerified(const std::string& text)
{
    const auto found = std::find_if(verifiedTexts.begin(), verifiedTexts.end(),
                                    [&](const VerifiedText& verified) { return verified.Text == text; });
    return found == verifiedTexts.end() ? nullptr : &*found;
}

void Verify(SaveFile& file)
{
    const VerifiedText* verified = FindVerified(file.Text);
    if (!verified)
    {
        const SaveReading reading = ReadSaveText(file.Text);
        file.Failure = reading.Failure;
        file.IsFromNewerBuild = reading.IsFromNewerBuild;
        if (!reading.Record) return;
        verifiedTexts.push_front({file.Text, reading.Record->SaveSequence, reading.Record->LastSaveUnix});
        if (verifiedTexts.size() > MostVerifiedTexts) verifiedTexts.pop_back();
        verified = &verifiedTexts.front();
    }
    file.IsValid = true;
    file.Sequence = verified->Sequence;
    file.SavedUnix = verified->SavedUnix;
}

std::string FreeNameAside(const std::string& path)
{
    int number = 1;
    while (Files::Exists(path + ".aside" + std::to_string(number))) ++number;
    return path + ".aside" + std::to_string(number);
}

void SetAside(const std::string& path) { Files::Rename(path, FreeNameAside(path)); }

// Written beside its place and read back first, so that the place itself never holds a broken text.
void PutInPlace(const std::string& text, const std::string& arriving, const std::string& place)
{
    try
    {
        Files::WriteText(arriving, text);
        const SaveFile file = SaveFiles::Read(arriving);
        if (!file.IsValid) throw FileError(file.Failure);
        if (file.Text != text) throw FileError("The copy could not be read back.");
        Files::Rename(arriving, place);
    }
    catch (...)
    {
        Files::Delete(arriving);
        throw;
    }
}
}

std::string SaveFiles::PathOf(const char* suffix) const { return Files::PathOf(name + suffix); }

SaveFile SaveFiles::Read(const std::string& path, std::string label)
{
    SaveFile file;
    file.Path = path;
    file.Label = std::move(label);
    file.Exists = Files::Exists(path);
    if (!file.Exists) return file;
    try
    {
        file.Text = Files::ReadText(path);
        Verify(file);
    }
    catch (const FileError& error)
    {
        file.Failure = error.what();
    }
    return file;
}

std::vector<SaveFile> SaveFiles::ReadAll() const
{
    std::vector<SaveFile> files;
    files.push_back(Read(Primary(), "primary"));
    files.push_back(Read(Temporary(), "interrupted snapshot"));
    files.push_back(Read(Backup(), "backup"));
    files.push_back(Read(SecondaryBackup(), "older backup"));
    return files;
}

const SaveFile* SaveFiles::Newest(const std::vector<SaveFile>& files)
{
    const SaveFile* newest = nullptr;
    for (const SaveFile& file : files)
        if (file.IsValid && (!newest || file.IsNewerThan(*newest))) newest = &file;
    return newest;
}

void SaveFiles::RotateBackups() const
{
    // A damaged file never pushes out a good one, and a missing one leaves both backups where they are.
    if (!Read(Primary()).IsValid) return;
    if (Read(Backup()).IsValid) Files::Rename(Backup(), SecondaryBackup());
    Files::Rename(Primary(), Backup());
}

void SaveFiles::CommitTemporary() const
{
    RotateBackups();
    Files::Rename(Temporary(), Primary());
    Files::SyncFolder();
}

void SaveFiles::RepairPrimary(const std::string& text) const
{
    PutInPlace(text, PathOf(".repair"), Primary());
    Files::SyncFolder();
}

void SaveFiles::StageCloud(const std::string& text) const
{
    PutInPlace(text, PathOf(".cloud.tmp"), PendingCloud());
    try
    {
        Files::SyncFolder();
    }
    catch (...)
    {
        // Reported as not staged, it must not replace what is saved from now on.
        Files::Delete(PendingCloud());
        throw;
    }
}

void SaveFiles::InstallCloud(const SaveFile& cloud) const
{
    if (Read(Primary()).Text != cloud.Text)
    {
        SetAsideUnreadable();
        RotateBackups();
        Files::WriteText(Primary(), cloud.Text);
        if (Read(Primary()).Text != cloud.Text) throw FileError("The installed copy could not be read back.");
    }
    for (const SaveFile& file : ReadAll())
    {
        const bool couldWin = file.IsValid && file.Text != cloud.Text && file.Sequence >= cloud.Sequence;
        if (couldWin) SetAside(file.Path);
    }
    Files::SyncFolder();

    // As long as the staged copy is there, it would replace everything that is saved from now on.
    Files::Delete(PendingCloud());
    if (Files::Exists(PendingCloud())) throw FileError("The staged copy could not be removed.");
    Files::SyncFolder();
}

void SaveFiles::SetAsideUnreadable() const
{
    const std::vector<SaveFile> files = ReadAll();
    if (Newest(files)) return;
    for (const SaveFile& file : files)
        if (file.IsFromNewerBuild) throw FileError("A newer save exists; this build will not overwrite it.");
    for (const SaveFile& file : files)
        if (file.Exists) SetAside(file.Path);
}

void SaveFiles::KeepAside(const std::string& text) const
{
    PutInPlace(text, PathOf(".aside.tmp"), FreeNameAside(Primary()));
    Files::SyncFolder();
}
}
