#include "game/save/VantrethSaveService.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/FileCall.h"
#include "engine/data/Files.h"
#include "engine/data/Hash.h"
#include "engine/data/Preferences.h"
#include "engine/text/Text.h"
#include "game/Engine.h"
#include "game/save/SaveFiles.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"

#include <algorithm>
#include <atomic>
#include <limits>
#include <mutex>
#include <stdexcept>

namespace Vantreth
{
namespace
{
constexpr const char* LegacyName = "vantreth-colony.json";
constexpr const char* ClaimKey = "Vantreth.Save.LegacyClaimedAccount";
// The checksums of all that lay there by then. What somebody puts in its place is free: whoever lost the service's
// files brings a colony back that way.
constexpr const char* ClaimedTextsKey = "Vantreth.Save.LegacyClaimedTexts";
constexpr const char* NewerSaveReason = "A newer save exists; this build will not overwrite it.";

// Everything that an account change resets.
struct ScopeState
{
    std::string AccountId;
    SaveFiles Files{LegacyName};
    // The highest sequence that a whole file has carried.
    std::int64_t LastSequence = 0;

    bool UsedRecovery = false;
    bool FoundCorruption = false;
    bool BlockedByNewerSave = false;
    std::string LoadSource = "none";
    std::string FailureReason;

    // Until the colony is open, a device that gives no answer is asked again.
    StartPatience Patience;
    bool IsOpen = false;
    // There were files, and none was of use. Whatever they turn out to be, what is saved from now on is another colony.
    bool HasOpenedAnother = false;
    // Likewise a staged copy: valid again, it would replace what is saved from now on.
    bool HasPassedByStagedCopy = false;

    // A staged copy was loaded, but not all of its installation could be done.
    bool IsInstallationUnfinished = false;
    // What lay here before the first write may still be wanted; what this process wrote is not.
    bool HasWritten = false;
};

std::recursive_mutex saveLock;
ScopeState scope;
// Asked in every frame, while the thread for files may hold the lock.
std::atomic<bool> isBlockedByPendingCloud = false;

// The account changed, or its colony is opened anew.
void Reset(const std::string& accountId, const SaveFiles& files)
{
    scope = {};
    scope.AccountId = accountId;
    scope.Files = files;
    isBlockedByPendingCloud = false;
}

std::string AccountFileName(const std::string& accountId)
{
    return "vantreth-colony-" + Sha256::HexOf(accountId).substr(0, 20) + ".json";
}

// For the player, who does not know the files.
std::string ReasonOf(const std::exception& error)
{
    const auto* const ofDevice = dynamic_cast<const FileError*>(&error);
    return ofDevice ? ofDevice->Reason() : error.what();
}

// All files of the account, the server's copy last.
std::vector<SaveFile> ReadFiles()
{
    std::vector<SaveFile> files = scope.Files.ReadAll();
    files.push_back(SaveFiles::Read(scope.Files.PendingCloud(), "downloaded cloud save"));
    if (!scope.IsOpen) SaveFiles::ReadUnread(files, scope.Patience);
    return files;
}

bool Refuse(std::string reason)
{
    LogWarning(reason);
    scope.FailureReason = std::move(reason);
    return false;
}

void InstallStagedCopy(const SaveFile& cloud)
{
    try
    {
        scope.Files.InstallCloud(cloud);
        scope.IsInstallationUnfinished = false;
        scope.HasWritten = true;
    }
    catch (const std::exception& error)
    {
        throw FileError("The downloaded cloud save could not be installed: " + ReasonOf(error));
    }
}

// The files are made ready for a write: nothing that could still be wanted lies in its way.
void PrepareFirstWrite()
{
    if (scope.IsInstallationUnfinished)
    {
        const SaveFile cloud = SaveFiles::Read(scope.Files.PendingCloud());
        if (cloud.IsValid) InstallStagedCopy(cloud);
        scope.IsInstallationUnfinished = false;
    }
    if (scope.HasWritten) return;
    if (scope.HasPassedByStagedCopy && Files::Exists(scope.Files.PendingCloud()))
        Files::SetAside(scope.Files.PendingCloud());
    if (scope.HasOpenedAnother) scope.Files.SetAllAside();
    else scope.Files.SetAsideUnreadable();
    scope.HasWritten = true;
}

// An earlier save may have been interrupted between its text and its place.
void FinishInterruptedSave()
{
    if (!Files::Exists(scope.Files.Temporary())) return;
    const std::vector<SaveFile> files = scope.Files.ReadAll();
    const SaveFile* const newest = SaveFiles::Newest(files);
    if (newest && newest->Path == scope.Files.Temporary()) scope.Files.TakeOverTemporary();
}

std::int64_t NextSequence(std::int64_t ofRecord)
{
    const std::int64_t last = std::max({std::int64_t(0), ofRecord, scope.LastSequence});
    return std::min(last, std::numeric_limits<std::int64_t>::max() - 1) + 1;
}

std::shared_ptr<VantrethSaveData> LoadStagedCopy(const SaveFile& cloud, const std::vector<SaveFile>& files)
{
    scope.LoadSource = cloud.Label;
    scope.LastSequence = cloud.Sequence;
    for (const SaveFile& file : files)
        if (file.IsValid) scope.LastSequence = std::max(scope.LastSequence, file.Sequence);
    scope.LastSequence = std::max<std::int64_t>(0, scope.LastSequence);
    try
    {
        InstallStagedCopy(cloud);
    }
    catch (const std::exception& error)
    {
        scope.IsInstallationUnfinished = true;
        Refuse(error.what());
    }
    return ReadSaveText(cloud.Text).Record;
}

void RepairFrom(const SaveFile& winner)
{
    try
    {
        if (winner.Path == scope.Files.Temporary()) scope.Files.TakeOverTemporary();
        else scope.Files.RepairPrimary(winner);
    }
    catch (const std::exception& error)
    {
        LogWarning(std::string("Vantreth loaded recovery data but could not repair the primary save: ") + error.what());
    }
    LogWarning("Vantreth recovered the colony from " + winner.Label + ".");
}

void NoteDamage(const SaveFile& file)
{
    if (!file.Exists || file.IsValid) return;
    scope.FoundCorruption = true;
    scope.FailureReason = file.Failure;
    scope.BlockedByNewerSave |= file.IsFromNewerBuild;
}

std::vector<SaveFile> ReadLegacyFiles()
{
    const SaveFiles legacy(LegacyName);
    std::vector<SaveFile> files = legacy.ReadAll();
    files.push_back(SaveFiles::Read(legacy.PendingCloud()));
    return files;
}

void NoteClaimed(const std::vector<SaveFile>& files)
{
    std::string checksums;
    for (const SaveFile& file : files)
        if (file.IsValid) checksums += Sha256::HexOf(file.Text) + " ";
    Preferences::SetText(ClaimedTextsKey, checksums);
}

std::vector<SaveFile> WithoutClaimed(std::vector<SaveFile> files)
{
    const std::string claimed = Preferences::GetText(ClaimedTextsKey);
    std::erase_if(files, [&](const SaveFile& file) { return claimed.find(Sha256::HexOf(file.Text)) != claimed.npos; });
    return files;
}
}

void VantrethSaveService::SetAccountScope(std::string_view accountId)
{
    const std::string id = Trim(accountId);
    if (id.empty()) throw std::invalid_argument("A verified account id is required before selecting a colony save.");
    if (id == scope.AccountId) return;

    FileThread::WaitForAll();
    Reset(id, SaveFiles(AccountFileName(id)));
}

bool VantrethSaveService::Save(VantrethSaveData& data)
{
    const std::lock_guard lock(saveLock);
    scope.FailureReason.clear();
    if (isBlockedByPendingCloud) return Refuse("A verified cloud restore is waiting for the next launch.");
    if (scope.BlockedByNewerSave) return Refuse(NewerSaveReason);
    try
    {
        Files::CreateFolder(Files::Folder());
        PrepareFirstWrite();
        FinishInterruptedSave();

        data.SaveSequence = NextSequence(data.SaveSequence);
        if (data.LastSaveUnix <= 0) data.LastSaveUnix = Time::Utc();
        Files::WriteText(scope.Files.Temporary(), WriteSaveText(data));
        const SaveFile pending = SaveFiles::Read(scope.Files.Temporary());
        if (!pending.IsValid) return Refuse("The pending save failed verification: " + pending.Failure);
        // Used up even if the commit fails: the file may already be on its way to the server, and a later state with
        // the same number would not replace it there.
        scope.LastSequence = pending.Sequence;

        scope.Files.CommitTemporary();
        const SaveFile committed = SaveFiles::Read(scope.Files.Primary());
        if (!committed.IsValid) return Refuse("The committed save failed verification: " + committed.Failure);
        if (committed.Sequence != pending.Sequence)
            return Refuse("The committed save sequence did not match the pending snapshot.");
        return true;
    }
    catch (const std::exception& error)
    {
        scope.FailureReason = ReasonOf(error);
        LogWarning(std::string("Could not save Vantreth colony: ") + error.what());
        return false;
    }
}

std::shared_ptr<VantrethSaveData> VantrethSaveService::Load()
{
    FileThread::WaitForAll();
    const std::lock_guard lock(saveLock);
    Reset(std::string(scope.AccountId), SaveFiles(scope.Files));

    std::vector<SaveFile> files = ReadFiles();
    scope.IsOpen = true;
    const SaveFile cloud = files.back();
    files.pop_back();
    NoteDamage(cloud);
    scope.HasPassedByStagedCopy = cloud.Exists && !cloud.IsValid;
    if (cloud.Exists && !cloud.IsValid)
        scope.FailureReason = "The downloaded cloud save was not applied: " + cloud.Failure;

    for (const SaveFile& file : files) NoteDamage(file);
    if (scope.BlockedByNewerSave)
    {
        LogWarning("Vantreth found a save from a newer build. Save writes are disabled so that colony remains safe.");
        return nullptr;
    }
    if (cloud.IsValid) return LoadStagedCopy(cloud, files);

    const SaveFile* const winner = SaveFiles::Newest(files);
    if (!winner)
    {
        scope.HasOpenedAnother =
            std::any_of(files.begin(), files.end(), [](const SaveFile& file) { return file.Exists; });
        if (scope.HasOpenedAnother)
        {
            LogWarning("No valid Vantreth save snapshot could be recovered. Damaged files were left in place for "
                       "support recovery.");
        }
        return nullptr;
    }
    scope.LastSequence = std::max<std::int64_t>(0, winner->Sequence);
    scope.LoadSource = winner->Label;
    scope.UsedRecovery = winner != &files.front();
    if (scope.UsedRecovery) RepairFrom(*winner);
    return ReadSaveText(winner->Text).Record;
}

bool VantrethSaveService::TryReadLatestAccountSnapshot(std::string& json, std::int64_t& sequence, std::string& failure)
{
    const std::lock_guard lock(saveLock);
    json.clear();
    failure.clear();
    if (!HasAccountScope())
    {
        failure = "No signed-in account save scope is active.";
        return false;
    }

    const std::vector<SaveFile> files = ReadFiles();
    const SaveFile* const newest = files.back().IsValid ? &files.back() : SaveFiles::Newest(files);
    if (newest)
    {
        json = newest->Text;
        sequence = newest->Sequence;
        return true;
    }
    for (const SaveFile& file : files)
        if (file.Exists) failure = file.Failure;
    return false;
}

std::string VantrethSaveService::ReadNewestLocalSave()
{
    const std::lock_guard lock(saveLock);
    std::vector<SaveFile> files = ReadFiles();
    files.pop_back();
    const SaveFile* const newest = SaveFiles::Newest(files);
    return newest ? newest->Text : std::string();
}

bool VantrethSaveService::HasVerifiedAccountSnapshot()
{
    std::string json, failure;
    std::int64_t sequence;
    return TryReadLatestAccountSnapshot(json, sequence, failure);
}

bool VantrethSaveService::HasColonyOfNewerBuild()
{
    const std::lock_guard lock(saveLock);
    return std::ranges::any_of(ReadFiles(), &SaveFile::IsFromNewerBuild);
}

bool VantrethSaveService::StageCloudSnapshot(const std::string& json, std::string_view expectedTransportChecksum,
                                             std::string& failure)
{
    const std::lock_guard lock(saveLock);
    const SaveReading reading = ReadSaveText(json);
    failure = reading.IsFromNewerBuild ? NewerColony : reading.Failure;
    if (!failure.empty()) return false;
    if (!IsBlank(expectedTransportChecksum) && !EqualIgnoringCase(Sha256::HexOf(json), expectedTransportChecksum))
    {
        failure = "The downloaded cloud transport checksum did not match.";
        return false;
    }
    try
    {
        scope.Files.StageCloud(json);
    }
    catch (const std::exception& error)
    {
        failure = ReasonOf(error);
        return false;
    }
    isBlockedByPendingCloud = true;
    return true;
}

void VantrethSaveService::CompleteEarlierClaim()
{
    if (Preferences::Has(ClaimKey) && !Preferences::Has(ClaimedTextsKey)) NoteClaimed(ReadLegacyFiles());
}

bool VantrethSaveService::TryClaimLegacyColony(std::string_view accountId, std::string& failure)
{
    FileThread::WaitForAll();
    const std::lock_guard lock(saveLock);
    failure.clear();
    const auto refuse = [&](std::string reason) {
        failure = std::move(reason);
        return false;
    };
    const std::string id = Trim(accountId);
    if (!HasAccountScope() || id != scope.AccountId)
        return refuse("The signed-in account save scope was not selected.");
    const std::string claimant = Preferences::GetText(ClaimKey), claimedTexts = Preferences::GetText(ClaimedTextsKey);
    if (HasVerifiedAccountSnapshot()) return true;

    const std::vector<SaveFile> files = ReadLegacyFiles();
    const bool isFree = IsBlank(claimant) || Trim(claimant) == id;
    const std::vector<SaveFile> free = isFree ? files : WithoutClaimed(files);
    const SaveFile* const colony = SaveFiles::Newest(free);
    if (!colony)
        return refuse(SaveFiles::Newest(files) ? "This device's earlier colony already belongs to another account."
                                               : "No verified earlier colony was found on this device.");

    // The claim is stored first: however this ends, no second account can take the same colony.
    Preferences::SetText(ClaimKey, accountId);
    NoteClaimed(files);
    if (!Preferences::Flush().TakeOutcome()) failure = "The claim of the earlier colony could not be stored.";
    else
    {
        try
        {
            // Unchanged, since everything that an older version still needs migrates when it is loaded.
            PrepareFirstWrite();
            Files::WriteText(scope.Files.Temporary(), colony->Text);
            const SaveFile pending = SaveFiles::Read(scope.Files.Temporary());
            if (pending.IsValid) scope.Files.CommitTemporary();
            const SaveFile claimed = pending.IsValid ? SaveFiles::Read(scope.Files.Primary()) : pending;
            if (claimed.IsValid) return true;
            failure = claimed.Failure;
        }
        catch (const std::exception& error)
        {
            failure = error.what();
        }
        Files::Delete(scope.Files.Temporary());
    }
    // An error may have come only after the colony had arrived.
    if (!HasVerifiedAccountSnapshot())
    {
        if (IsBlank(claimant)) Preferences::Delete(ClaimKey);
        else Preferences::SetText(ClaimKey, claimant);
        Preferences::SetText(ClaimedTextsKey, claimedTexts);
        Preferences::Flush().TakeOutcome();
    }
    return false;
}

bool VantrethSaveService::HasAccountScope() { return !scope.AccountId.empty(); }
const std::string& VantrethSaveService::ActiveAccountId() { return scope.AccountId; }
bool VantrethSaveService::LastLoadUsedRecovery() { return scope.UsedRecovery; }
bool VantrethSaveService::LastLoadFoundCorruption() { return scope.FoundCorruption; }
const std::string& VantrethSaveService::LastLoadSource() { return scope.LoadSource; }
const std::string& VantrethSaveService::LastFailureReason() { return scope.FailureReason; }
bool VantrethSaveService::WritesBlockedByNewerSave() { return scope.BlockedByNewerSave; }
bool VantrethSaveService::WritesBlockedByPendingCloudRestore() { return isBlockedByPendingCloud; }
std::string VantrethSaveService::SavePath() { return scope.Files.Primary(); }
std::string VantrethSaveService::TemporaryPath() { return scope.Files.Temporary(); }
std::string VantrethSaveService::BackupPath() { return scope.Files.Backup(); }
std::string VantrethSaveService::SecondaryBackupPath() { return scope.Files.SecondaryBackup(); }
std::string VantrethSaveService::PendingCloudPath() { return scope.Files.PendingCloud(); }
}
