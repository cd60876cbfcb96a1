#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// Keeps the colony on the device: one verified JSON file for each account with two backups, in the private data folder.
// It outlives every root and every sign-out and lets no error escape except where stated.
//
// What must never happen: that a colony is lost. After every single file operation the newest or the previous state
// lies on the device, whole and verified, whether the program or the power ends there. Files move by renaming, and what
// was written is synced before anything takes its place. A file from a newer build is never written over. Damaged files
// are set aside under another name (".aside1" and on), which the game never touches again, when nothing else is left.
//
// A valid copy from the server (".cloud") is newer than every other file, whatever its sequence, until it is installed.
//
// In play all of it runs on the thread for files. A frame asks only which account is active and whether a server's copy
// blocks the writes. Who loads, claims a colony or changes the account waits until that thread has done its work.
namespace Vantreth
{
struct VantrethSaveData;

class VantrethSaveService
{
public:
    // ---- Whose colony. Before an account is chosen, it is the device's own from the time before accounts.
    // A blank id raises std::invalid_argument.
    static void SetAccountScope(std::string_view accountId);
    static bool HasAccountScope();
    static const std::string& ActiveAccountId();

    // ---- Saving and loading
    // Gives the record its sequence, its time and its hash. False with LastFailureReason when it was refused or failed;
    // the files are then as good as before.
    static bool Save(VantrethSaveData& data);
    // None when there is no colony, no readable one, or one from a newer build.
    static std::shared_ptr<VantrethSaveData> Load();

    // ---- Copies from and for the server
    // The newest snapshot of the account: the exact text of its file, and its sequence.
    static bool TryReadLatestAccountSnapshot(std::string& json, std::int64_t& sequence, std::string& failure);
    static bool HasVerifiedAccountSnapshot();
    // Load would open none then, and what is played instead could never be saved.
    static bool HasColonyOfNewerBuild();
    // For the player.
    static constexpr const char* NewerColony = "A newer Vantreth has saved your colony. Update the game to open it.";
    // What was played here last, whatever the server's copy is that may wait beside it. Empty without a colony.
    static std::string ReadNewestLocalSave();
    // Keeps the copy for the next load and refuses every save until then. A blank checksum is not compared.
    static bool StageCloudSnapshot(const std::string& json, std::string_view expectedTransportChecksum,
                                   std::string& failure);
    // At each start. Earlier builds noted only who took over the device's colony from before accounts, not which one it
    // was: another one that is put in its place later would count as taken.
    static void CompleteEarlierClaim();
    // Gives the device's colony from before accounts to the active account, once for each device.
    static bool TryClaimLegacyColony(std::string_view accountId, std::string& failure);

    // ---- Status
    // The last load took another file than the committed one, which has been repaired from it.
    static bool LastLoadUsedRecovery();
    static bool LastLoadFoundCorruption();
    // "primary", "interrupted snapshot", "backup", "older backup", "downloaded cloud save" or "none".
    static const std::string& LastLoadSource();
    // Why the last operation was refused or failed; empty if it was not.
    static const std::string& LastFailureReason();
    static bool WritesBlockedByNewerSave();
    static bool WritesBlockedByPendingCloudRestore();

    static std::string SavePath();
    static std::string TemporaryPath();
    static std::string BackupPath();
    static std::string SecondaryBackupPath();
    static std::string PendingCloudPath();
};
}
