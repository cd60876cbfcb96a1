#include "engine/data/FileCall.h"
#include "engine/data/Hash.h"
#include "engine/data/Preferences.h"
#include "game/online/OnlineShared.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveService.h"

#include <cstdlib>

// The colony's copy on the service and the one on this device. A local save replaces the other only when there is none,
// or when it is newer and the other is still the copy that this device saw last or an older state of it. In every other
// case the service's copy wins: at start it is installed before the colony loads, in play it waits for the next start.
namespace Vantreth
{
// The service's copy as this device knew it last. A service that was restored from a backup may count on to the same
// revision with another colony, so the revision alone says little.
struct VantrethOnlineSystem::SeenCopy
{
    // -1 when this device has not seen the account's copy yet.
    int Revision = -1;
    std::string Checksum;
    std::int64_t StoredUnix = 0;

    bool Is(const OnlineCloudMetadata& copy) const
    {
        return copy.revision == Revision && (Checksum.empty() || EqualIgnoringCase(Checksum, copy.checksum));
    }
    // The service has lost what came after it, and nobody has gone on from it.
    bool HasGrownFrom(const OnlineCloudMetadata& copy) const
    {
        return copy.revision < Revision && copy.updatedUnix < StoredUnix;
    }
};

// The newest verified save of the signed-in account, exactly as it stands in its file.
struct VantrethOnlineSystem::LocalSnapshot
{
    std::string Json;
    std::int64_t Sequence = 0;
    std::string Checksum;
    // Also empty when there is no save yet.
    std::string Failure;

    static LocalSnapshot Read()
    {
        LocalSnapshot snapshot;
        if (VantrethSaveService::TryReadLatestAccountSnapshot(snapshot.Json, snapshot.Sequence, snapshot.Failure))
            snapshot.Checksum = Sha256::HexOf(snapshot.Json);
        return snapshot;
    }

    bool IsThere() const { return !Json.empty(); }

    bool IsSameAs(const OnlineCloudMetadata& copy) const { return EqualIgnoringCase(Checksum, copy.checksum); }
    bool MayReplace(const OnlineCloudMetadata& copy, const SeenCopy& seen) const
    {
        return !copy.hasPayload || (Sequence > copy.sequence && (seen.Is(copy) || seen.HasGrownFrom(copy)));
    }
};

namespace
{
constexpr const char* MetadataPath = "/v1/cloud-save/metadata";
constexpr const char* CopyPath = "/v1/cloud-save";
constexpr const char* BackedUp = "Colony backed up to the cloud.";

std::optional<OnlineCloudMetadata> ReadCopy(const OnlineHttpResult& result)
{
    std::optional<OnlineCloudMetadata> copy;
    if (result.Success) copy = ReadAnswer<OnlineCloudMetadata>(result);
    if (copy && copy->revision < 0) copy.reset();
    return copy;
}
}

Routine VantrethOnlineSystem::WaitForCloudLane()
{
    if (cloudLaneTaken) co_await Until([this] { return !cloudLaneTaken; });
}

VantrethOnlineSystem::SeenCopy VantrethOnlineSystem::LastSeenCopy() const
{
    return {Preferences::GetInteger(OnlineKeys::CloudRevision + account->id, -1),
            Preferences::GetText(OnlineKeys::CloudArrived + account->id),
            std::atoll(Preferences::GetText(OnlineKeys::CloudStored + account->id).c_str())};
}

void VantrethOnlineSystem::RememberCloudCopy(const OnlineCloudMetadata& copy)
{
    if (!HasAccount()) return;
    Preferences::SetInteger(OnlineKeys::CloudRevision + account->id, copy.revision);
    Preferences::SetText(OnlineKeys::CloudArrived + account->id, copy.checksum);
    Preferences::SetText(OnlineKeys::CloudStored + account->id, std::to_string(copy.updatedUnix));
    Preferences::Flush();
}

// What was to be saved before is on the device by then, so the service never gets anything that this device might lose.
Routine VantrethOnlineSystem::ReadLocalSnapshot(LocalSnapshot& snapshot)
{
    const RunningRequest running(runningRequests);
    snapshot = co_await FileCall(LocalSnapshot::Read);
}

// Before the copy that opens next counts as seen.
Routine VantrethOnlineSystem::NoteReplacedPlay(const OnlineCloudMetadata& copy)
{
    const SeenCopy seen = LastSeenCopy();
    if (seen.Is(copy)) co_return;
    const RunningRequest running(runningRequests);
    const std::string played = co_await FileCall([] {
        const std::string text = VantrethSaveService::ReadNewestLocalSave();
        return text.empty() ? text : Sha256::HexOf(text);
    });
    // What the service once had lives on in its copy, unless it has gone back since.
    const bool livesOn = copy.revision > seen.Revision && EqualIgnoringCase(played, seen.Checksum);
    if (played.empty() || livesOn || EqualIgnoringCase(played, copy.checksum)) co_return;
    Preferences::SetInteger(OnlineKeys::ReplacedPlay + account->id, 1);
    Preferences::Flush();
}

bool VantrethOnlineSystem::TakeNewsOfReplacedPlay()
{
    if (!HasAccount() || !Preferences::Has(OnlineKeys::ReplacedPlay + account->id)) return false;
    Preferences::Delete(OnlineKeys::ReplacedPlay + account->id);
    Preferences::Flush();
    return true;
}

void VantrethOnlineSystem::NoteBackup(const Outcome& outcome)
{
    // The next check settles it, or the gate closes.
    if (outcome.IsConflict) return;
    const bool endsWarning = outcome.Success && !backupWarning.empty();
    failedBackups = outcome.Success ? 0 : failedBackups + 1;
    backupWarning = outcome.Success ? "" : "Your colony is not backed up. " + outcome.Sentence;
    if (endsWarning && IsOnline()) SetStatus(outcome.Sentence);
}

// None in the copy when there was no answer, or none that is complete.
Routine VantrethOnlineSystem::ReadCloudMetadata(OnlineHttpResult& result, std::optional<OnlineCloudMetadata>& copy)
{
    co_await Send("GET", MetadataPath, {}, true, result);
    copy = ReadCopy(result);
    if (!copy) co_return;
    cloud = copy;
    // An upload may have arrived without its answer: the copy is then this device's own.
    if (!HasAccount() || !copy->hasPayload || LastSeenCopy().Is(*copy)) co_return;
    if (!EqualIgnoringCase(copy->checksum, Preferences::GetText(OnlineKeys::CloudUpload + account->id))) co_return;
    RememberCloudCopy(*copy);
    NoteBackup({true, BackedUp});
}

// ---- Before the colony opens

Routine VantrethOnlineSystem::PrepareStartupColony()
{
    co_await WaitForCloudLane();
    const CloudLane lane(cloudLaneTaken);
    SetState(state, statusMessage, Gates::CloseBoth);
    if (!HasAccount()) co_return SetState(OnlineConnectionState::Offline, "Sign in before loading a colony.");
    if (RequiresEmailVerification()) co_return SetState(OnlineConnectionState::Offline, VerifyFirstSentence());
    VantrethSaveService::SetAccountScope(account->id);
    if (VantrethSaveService::HasColonyOfNewerBuild())
        co_return SetState(OnlineConnectionState::Offline, VantrethSaveService::NewerColony);
    // The gate may have been closed for longer than a lease lasts.
    playSessionActive = false;
    co_await AcquirePlaySession();
    if (!playSessionActive) co_return;

    std::string unused;
    VantrethSaveService::TryClaimLegacyColony(account->id, unused);

    SetState(OnlineConnectionState::Connecting, "Checking your cloud colony...");
    OnlineHttpResult result;
    std::optional<OnlineCloudMetadata> copy;
    co_await ReadCloudMetadata(result, copy);
    if (!result.Success) co_return SetState(OnlineConnectionState::Offline, result.Message);
    if (!copy) co_return SetState(OnlineConnectionState::Offline, "The cloud response was incomplete.");

    LocalSnapshot local;
    co_await ReadLocalSnapshot(local);
    if (!copy->hasPayload)
        co_return MarkStartupColonyReady(local.IsThere() ? "Legacy colony ready for its one-time cloud initialization."
                                                         : "Account ready. A new colony will be created.");

    Outcome outcome{true, {}};
    const char* readySentence = "Verified cloud colony ready.";
    if (local.IsThere() && local.IsSameAs(*copy))
    {
        // Nothing needs to be written, so that a full disk keeps nobody out.
        co_await NoteReplacedPlay(*copy);
        RememberCloudCopy(*copy);
    }
    else if (local.IsThere() && local.MayReplace(*copy, LastSeenCopy()))
    {
        readySentence = "Your final mobile save was safely restored to the cloud.";
        co_await BackUp(local, outcome);
    }
    else co_await DownloadAndStageCloud(true, outcome);
    if (!outcome.Success) co_return SetState(OnlineConnectionState::Offline, outcome.Sentence);
    MarkStartupColonyReady(readySentence);
}

void VantrethOnlineSystem::MarkStartupColonyReady(const char* sentence)
{
    SetState(OnlineConnectionState::Online, sentence, Gates::OpenBoth);
    ScheduleTasks();
}

// ---- In play

Routine VantrethOnlineSystem::CheckCloud()
{
    // Before the program sleeps or ends, the last save waits for this.
    co_await GoOnWhilePaused();
    co_await WaitForCloudLane();
    const CloudLane lane(cloudLaneTaken);
    if (!IsOnline() || !HasAccount()) co_return;

    Outcome backup;
    if (playSessionActive) co_await BackUpInPlay(backup);
    if (!playSessionActive || backup.IsConflict || backup.IsRefused)
    {
        // This device may have slept while another one played. Who plays by now is the first question: neither may a
        // colony be taken over under somebody's hands, nor does every refusal mean that there is another one.
        co_await RenewPlaySession();
        if (playSessionActive) co_await BackUpInPlay(backup);
        else backup = {false, statusMessage};
    }
    if (backup.IsConflict) co_return co_await StageCanonicalCloudForRestart();

    NoteBackup(backup);
    if (IsOnline()) SetStatus(backup.Success ? backup.Sentence : backupWarning);
}

// A colony that was never saved has nothing to lose.
Routine VantrethOnlineSystem::BackUpInPlay(Outcome& outcome)
{
    LocalSnapshot local;
    co_await ReadLocalSnapshot(local);
    if (local.IsThere()) co_return co_await BackUp(local, outcome);
    OnlineHttpResult result;
    std::optional<OnlineCloudMetadata> unused;
    co_await ReadCloudMetadata(result, unused);
    const bool isNew = local.Failure.empty();
    outcome = {isNew, isNew ? "Local save is not ready for cloud backup yet." : local.Failure};
}

Routine VantrethOnlineSystem::StageCanonicalCloudForRestart()
{
    Outcome outcome;
    co_await DownloadAndStageCloud(false, outcome);
    if (!outcome.Success) NoteBackup(outcome);
    SetState(OnlineConnectionState::Offline, outcome.Success ? OnlineSentences::Restart : outcome.Sentence,
             Gates::CloseBoth);
}

// ---- Before the program sleeps or the player signs out: a conflict only fails

Routine VantrethOnlineSystem::FlushBeforeSuspend()
{
    // The program may end without another frame, and the player may go on on another device.
    co_await GoOnWhilePaused();
    isFlushWaiting = true;
    co_await WaitForCloudLane();
    isFlushWaiting = false;
    const CloudLane lane(cloudLaneTaken);
    if (!IsOnline() || !HasAccount()) co_return;
    Outcome flush;
    co_await FlushLatestSnapshot(flush);
    NoteBackup(flush);
}

Routine VantrethOnlineSystem::FlushLatestSnapshot(Outcome& outcome)
{
    LocalSnapshot local;
    co_await ReadLocalSnapshot(local);
    if (local.IsThere()) co_await BackUp(local, outcome);
    else outcome = {false, "The latest colony snapshot is not ready yet."};
}

// ---- The two ways

Routine VantrethOnlineSystem::BackUp(LocalSnapshot& local, Outcome& outcome)
{
    OnlineHttpResult result;
    std::optional<OnlineCloudMetadata> copy;
    co_await ReadCloudMetadata(result, copy);
    outcome = {false, result.Success ? "The cloud backup response was incomplete." : result.Message};
    if (!copy) co_return;

    if (copy->hasPayload && local.IsSameAs(*copy))
    {
        RememberCloudCopy(*copy);
        outcome = {true, "Cloud save is current."};
    }
    else if (local.MayReplace(*copy, LastSeenCopy())) co_await Upload(local, copy->revision, outcome);
    else
    {
        outcome = {false,
                   "The cloud colony changed on another session. Reconnect before signing out so no progress is "
                   "overwritten.",
                   true};
    }
}

Routine VantrethOnlineSystem::Upload(LocalSnapshot& local, int expectedRevision, Outcome& outcome)
{
    OnlineCloudUploadRequest request{std::move(local.Json), local.Sequence, expectedRevision, local.Checksum};
    OnlineHttpResult result;
    std::string body;
    // On the disk before it leaves, since the program may end before the answer comes.
    Preferences::SetText(OnlineKeys::CloudUpload + account->id, local.Checksum);
    {
        const RunningRequest running(runningRequests);
        co_await Preferences::Flush();
        // Writing a whole colony takes longer than a frame has.
        auto write = [request = std::move(request)] { return WriteJson(request); };
        body = co_await FileCall(std::move(write));
    }
    co_await Send("PUT", CopyPath, std::move(body), true, result);
    outcome = {false, result.Message, false, result.Status == 409};
    if (!result.Success) co_return;
    const auto copy = ReadCopy(result);
    outcome.Sentence = "The cloud upload confirmation was incomplete.";
    if (!copy) co_return;
    cloud = copy;
    RememberCloudCopy(*copy);
    outcome = {true, BackedUp};
}

Routine VantrethOnlineSystem::DownloadAndStageCloud(bool applyingBeforeWorldLoad, Outcome& outcome)
{
    OnlineHttpResult result;
    co_await Send("GET", CopyPath, {}, true, result);
    outcome = {false, result.Message};
    if (!result.Success) co_return;

    auto copy = ReadCopy(result);
    outcome.Sentence = "The cloud save could not be verified.";
    if (!copy || IsBlank(copy->payload)) co_return;
    {
        // The save text has done its work then; a copy of it would stay in memory for the whole session.
        auto stage = [text = std::exchange(copy->payload, {}), checksum = copy->checksum] {
            std::string failure;
            const bool isStaged = VantrethSaveService::StageCloudSnapshot(text, checksum, failure);
            return std::pair(isStaged, failure);
        };
        const RunningRequest running(runningRequests);
        const auto [isStaged, failure] = co_await FileCall(std::move(stage));
        if (!isStaged)
        {
            if (!IsBlank(failure)) outcome.Sentence = failure;
            co_return;
        }
    }
    cloud = copy;
    co_await NoteReplacedPlay(*copy);
    // A copy staged in play has not been taken over yet. If it counted as seen, the next start could upload the colony
    // of this session over it.
    if (applyingBeforeWorldLoad) RememberCloudCopy(*copy);
    outcome = {true, "Verified cloud colony is ready to load."};
    SetStatus(outcome.Sentence);
}
}
