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

// Nothing may take the place of what cannot be verified: it may be good again later.
bool VerifyOrSetAside(const std::string& path)
{
    const SaveFile file = SaveFiles::Read(path);
    if (file.Exists && !file.IsValid) Files::SetAside(path);
    return file.IsValid;
}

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
    try
    {
        file.Text = Files::ReadText(path);
        file.Exists = true;
    }
    catch (const FileError& error)
    {
        if (error.IsMissing()) return file;
        file.Exists = file.IsUnread = true;
        file.Failure = error.Reason();
        return file;
    }
    Verify(file);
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

void SaveFiles::ReadUnread(std::vector<SaveFile>& files, StartPatience& patience)
{
    const auto isUnread = [](const SaveFile& file) { return file.IsUnread; };
    while (std::any_of(files.begin(), files.end(), isUnread) && patience.AllowsAnotherTry())
        for (SaveFile& file : files)
            if (file.IsUnread) file = Read(file.Path, file.Label);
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
    // What cannot be verified never pushes out a good file. A missing one leaves both backups where they are.
    if (!VerifyOrSetAside(Primary())) return;
    if (VerifyOrSetAside(Backup())) Files::Rename(Backup(), SecondaryBackup());
    Files::Rename(Primary(), Backup());
}

void SaveFiles::CommitTemporary() const
{
    RotateBackups();
    Files::Rename(Temporary(), Primary());
    Files::SyncFolder();
}

void SaveFiles::TakeOverTemporary() const
{
    Files::Sync(Temporary());
    CommitTemporary();
}

void SaveFiles::RepairPrimary(const SaveFile& from) const
{
    const SaveFile primary = Read(Primary());
    if (primary.Exists && (!primary.IsValid || primary.IsNewerThan(from))) Files::SetAside(Primary());
    PutInPlace(from.Text, PathOf(".repair"), Primary());
    Files::SyncFolder();
}

void SaveFiles::StageCloud(const std::string& text) const
{
    const std::string waiting = VerifyOrSetAside(PendingCloud()) ? Files::ReadText(PendingCloud()) : "";
    PutInPlace(text, PathOf(".cloud.tmp"), PendingCloud());
    try
    {
        Files::SyncFolder();
    }
    catch (...)
    {
        // Reported as not staged, it must not replace what is saved from now on. One that waits here would.
        if (waiting.empty()) Files::Delete(PendingCloud());
        else PutBackWaiting(waiting);
        throw;
    }
}

void SaveFiles::PutBackWaiting(const std::string& text) const
{
    try
    {
        PutInPlace(text, PathOf(".cloud.tmp"), PendingCloud());
    }
    catch (const FileError&)
    {
        // The newer copy lies there instead, and serves as well.
    }
}

void SaveFiles::InstallCloud(const SaveFile& cloud) const
{
    // Whoever put it there may have ended before it was on the device.
    if (Read(Primary()).Text == cloud.Text) Files::Sync(Primary());
    else
    {
        SetAsideUnreadable();
        RotateBackups();
        Files::WriteText(Primary(), cloud.Text);
        if (Read(Primary()).Text != cloud.Text) throw FileError("The installed copy could not be read back.");
    }
    for (const SaveFile& file : ReadAll())
    {
        // What cannot be verified now may outrank it as soon as it can.
        const bool couldWin =
            file.Exists && file.Text != cloud.Text && (!file.IsValid || file.Sequence >= cloud.Sequence);
        if (couldWin) Files::SetAside(file.Path);
    }
    Files::SyncFolder();

    // As long as the staged copy is there, it would replace everything that is saved from now on.
    Files::Delete(PendingCloud());
    if (Files::Exists(PendingCloud())) throw FileError("The staged copy could not be removed.");
    Files::SyncFolder();
}

void SaveFiles::SetAsideUnreadable() const
{
    if (!Newest(ReadAll())) SetAllAside();
}

void SaveFiles::SetAllAside() const
{
    const std::vector<SaveFile> files = ReadAll();
    for (const SaveFile& file : files)
        if (file.IsFromNewerBuild) throw FileError("A newer save exists; this build will not overwrite it.");
    for (const SaveFile& file : files)
        if (file.Exists) Files::SetAside(file.Path);
}
}
