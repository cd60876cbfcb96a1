#pragma once

#include "engine/data/Files.h"

#include <cstdint>
#include <string>
#include <vector>

// The files of one colony and the moves between them. Each move leaves the newest or the previous state whole on the
// device, wherever it is interrupted. Errors of the device leave these functions as exceptions.
namespace Vantreth
{
// One file as it was found.
struct SaveFile
{
    std::string Path;
    std::string Label;
    bool Exists = false;
    bool IsValid = false;
    // The device gave no answer. It may all be well a moment later.
    bool IsUnread = false;
    bool IsFromNewerBuild = false;
    std::string Text;
    std::string Failure;
    std::int64_t Sequence = 0;
    std::int64_t SavedUnix = 0;

    bool IsNewerThan(const SaveFile& other) const
    {
        return Sequence != other.Sequence ? Sequence > other.Sequence : SavedUnix > other.SavedUnix;
    }
};

class SaveFiles
{
public:
    SaveFiles() = default;
    explicit SaveFiles(std::string name) : name(std::move(name)) {}

    std::string Primary() const { return PathOf(""); }
    std::string Temporary() const { return PathOf(".tmp"); }
    std::string Backup() const { return PathOf(".bak"); }
    std::string SecondaryBackup() const { return PathOf(".bak2"); }
    std::string PendingCloud() const { return PathOf(".cloud"); }

    // Reads and verifies. Texts that have passed once are known again and not parsed anew.
    static SaveFile Read(const std::string& path, std::string label = {});
    // The primary, the temporary file and the backups, the most trusted first.
    std::vector<SaveFile> ReadAll() const;
    // Again, what the device did not give.
    static void ReadUnread(std::vector<SaveFile>& files, Engine::StartPatience& patience);
    // None when no file is valid; of equally new ones the first.
    static const SaveFile* Newest(const std::vector<SaveFile>& files);

    // The temporary file becomes the primary, the primary the backup, and the backup the older one.
    void CommitTemporary() const;
    // The same for one that was found here: whoever wrote it may have ended before it was on the device.
    void TakeOverTemporary() const;
    // Puts a file's text in the place of a missing, damaged or older primary.
    void RepairPrimary(const SaveFile& from) const;
    // Replaces a staged copy as a whole; after an error the one before is there, or none.
    void StageCloud(const std::string& text) const;
    // Makes the staged copy the colony: no other file can outrank it afterwards, and nothing is lost.
    void InstallCloud(const SaveFile& cloud) const;

    // When there are files and none is readable, they are renamed before anything is written over them.
    void SetAsideUnreadable() const;
    // Whatever can be read in them by now: another colony has been opened in their place.
    void SetAllAside() const;

private:
    std::string PathOf(const char* suffix) const;
    void RotateBackups() const;
    void PutBackWaiting(const std::string& text) const;

    std::string name;
};
}
