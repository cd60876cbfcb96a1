#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The records that travel between the game and its online service. A field is spelled as its key on the wire, and the
// order is the one in which it is written. What an answer leaves out keeps its default; what it adds is passed over.
// Every Unix field holds UTC seconds.
namespace Vantreth
{
// ---- Release, providers, errors

struct OnlineClientConfiguration
{
    std::string platform;
    int minimumVersionCode = 0;
    int latestVersionCode = 0;
    std::string downloadUrl;
    std::string message;
    std::int64_t serverUnix = 0;
};

struct OnlineProviderFlags
{
    bool password = false;
    bool google = false;
    bool apple = false;
};

struct OnlineProviderConfiguration
{
    OnlineProviderFlags providers;
    std::string googleClientId;
    bool emailDelivery = false;
};

struct OnlineError
{
    std::string code;
    std::string message;
};

struct OnlineErrorEnvelope
{
    OnlineError error;
};

// ---- Colony profile and cloud copy

struct OnlinePublicColony
{
    std::string name;
    std::string summary;
    int level = 0;
    int population = 0;
    int daysSurvived = 0;
    std::string season;
    std::vector<std::string> founderNames;
    int buildingCount = 0;
    int familyGenerations = 0;
    int beaconLevel = 0;
};

struct OnlineCloudMetadata
{
    bool hasPayload = false;
    int revision = 0;
    std::int64_t sequence = 0;
    std::string checksum;
    std::int64_t updatedUnix = 0;
    // The whole save text, and only when the copy itself was asked for.
    std::string payload;
    std::string compression;
    std::int64_t storedBytes = 0;
    std::int64_t uncompressedBytes = 0;
};

struct OnlineCloudUploadRequest
{
    std::string payload;
    std::int64_t sequence = 0;
    int expectedRevision = 0;
    std::string checksum;
};

// ---- Accounts and sign-in

struct OnlineAuthRequest
{
    std::string username;
    std::string password;
    std::string email;
    std::string displayName;
};

struct OnlineAccount
{
    std::string id;
    std::string username;
    std::string displayName;
    std::string email;
    bool emailVerified = false;
    std::string bio;
    std::int64_t createdUnix = 0;
    std::int64_t lastSeenUnix = 0;
    std::string clanId;
    std::string clanName;
    std::string clanRole;
    std::optional<OnlinePublicColony> publicColony;
    std::optional<OnlineCloudMetadata> cloud;
};

struct OnlineAuthResponse
{
    std::string token;
    std::int64_t expiresUnix = 0;
    std::optional<OnlineAccount> account;
};

struct OnlineWallet
{
    int gold = 0;
    int premium = 0;
    int revision = 0;
};

struct OnlineMeResponse
{
    std::optional<OnlineAccount> account;
    std::optional<OnlineWallet> wallet;
};

struct OnlineDeviceAuthStartResponse
{
    std::string requestId;
    std::string userCode;
    std::string verificationUrl;
    std::int64_t expiresUnix = 0;
    int pollSeconds = 0;
};

struct OnlineDeviceAuthStatusRequest
{
    std::string requestId;
};

struct OnlineDeviceAuthStatusResponse
{
    bool pending = false;
    std::int64_t expiresUnix = 0;
    std::string token;
    std::int64_t expiresUnixSession = 0;
    std::optional<OnlineAccount> account;
};

struct OnlineEmailVerificationRequest
{
    std::string email;
};

struct OnlinePasswordResetRequest
{
    std::string account;
};

// ---- Play session and presence

struct OnlinePlaySessionResponse
{
    bool active = false;
    std::int64_t leaseUntilUnix = 0;
    int heartbeatSeconds = 0;
};

struct OnlineHeartbeatResponse
{
    std::int64_t serverUnix = 0;
    std::int64_t onlineUntilUnix = 0;
    std::int64_t playSessionLeaseUntilUnix = 0;
};

// ---- Profiles and friends

struct OnlineProfileUpdateRequest
{
    std::string displayName;
    std::string bio;
    OnlinePublicColony publicColony;
};

struct OnlinePlayerProfile
{
    std::string id;
    std::string username;
    std::string displayName;
    std::string bio;
    bool online = false;
    std::int64_t lastSeenUnix = 0;
    std::optional<OnlinePublicColony> publicColony;
    bool isSelf = false;
    std::string friendStatus;
    std::string direction;
    std::string visitMode;
    bool canModify = false;
};

struct OnlineFriendsResponse
{
    std::vector<OnlinePlayerProfile> friends;
};

struct OnlineFriendRequest
{
    std::string playerId;
};

// ---- Settlers and store

struct OnlineOwnedSettler
{
    std::string id;
    std::string offerId;
    std::string displayName;
    std::string title;
    int appearanceSeed = 0;
    std::string rarity;
    std::string bonusKind;
    int bonusPercent = 0;
    int goldValue = 0;
    std::string source;
    bool tradeable = false;
    bool listed = false;
    std::int64_t acquiredUnix = 0;
};

struct OnlineOwnedSettlersResponse
{
    std::vector<OnlineOwnedSettler> settlers;
};

struct OnlineStoreOffer
{
    std::string offerId;
    std::string displayName;
    std::string title;
    int appearanceSeed = 0;
    std::string rarity;
    std::string bonusKind;
    int bonusPercent = 0;
    int goldValue = 0;
    int priceGold = 0;
    bool tradeable = false;
};

struct OnlineStoreOffersResponse
{
    int day = 0;
    std::int64_t refreshUnix = 0;
    std::vector<OnlineStoreOffer> offers;
};

struct OnlinePurchaseSettlerRequest
{
    std::string offerId;
    std::string idempotencyKey;
};

struct OnlinePurchaseSettlerResponse
{
    std::optional<OnlineOwnedSettler> settler;
    std::optional<OnlineWallet> wallet;
};

// ---- Clans

struct OnlineClan
{
    std::string id;
    std::string name;
    std::string description;
    std::string ownerId;
    std::int64_t createdUnix = 0;
    int goldBank = 0;
    int memberCount = 0;
};

struct OnlineClanMember
{
    std::string userId;
    std::string role;
    std::int64_t joinedUnix = 0;
    int donatedGold = 0;
    std::string username;
    std::string displayName;
    std::int64_t lastSeenUnix = 0;
    bool online = false;
};

struct OnlineClanGoal
{
    std::string id;
    std::string clanId;
    std::string title;
    int target = 0;
    int progress = 0;
    std::int64_t startsUnix = 0;
    std::int64_t endsUnix = 0;
    // 0 or 1, a number on the wire.
    int completed = 0;
};

struct OnlineClanDetailsResponse
{
    // None for a player without a clan.
    std::optional<OnlineClan> clan;
    std::vector<OnlineClanMember> members;
    std::vector<OnlineClanGoal> goals;
};

struct OnlineClanCreateRequest
{
    std::string name;
    std::string description;
};

struct OnlineClanMessage
{
    std::string id;
    std::string userId;
    std::string displayName;
    std::string body;
    std::int64_t createdUnix = 0;
};

struct OnlineClanMessagesResponse
{
    std::vector<OnlineClanMessage> messages;
};

struct OnlineClanMessageRequest
{
    std::string message;
};

struct OnlineClanDonationRequest
{
    int amount = 0;
    std::string idempotencyKey;
};

// ---- Market

struct OnlineMarketSettlerSummary
{
    std::string displayName;
    std::string title;
    int appearanceSeed = 0;
    std::string rarity;
    std::string bonusKind;
    int bonusPercent = 0;
    int goldValue = 0;
};

struct OnlineMarketListing
{
    std::string id;
    std::string settlerId;
    std::string sellerId;
    std::string sellerName;
    int askingGold = 0;
    int listingFee = 0;
    std::string status;
    std::int64_t createdUnix = 0;
    std::int64_t expiresUnix = 0;
    std::optional<OnlineMarketSettlerSummary> settler;
};

struct OnlineMarketResponse
{
    std::vector<OnlineMarketListing> listings;
};

struct OnlineMarketListRequest
{
    std::string settlerId;
    int askingGold = 0;
    std::string idempotencyKey;
};

struct OnlineIdempotentRequest
{
    std::string idempotencyKey;
};

// ---- Support and announcements

struct OnlineSupportTicket
{
    std::string id;
    std::string subject;
    std::string category;
    std::string priority;
    std::string status;
    std::string assignedStaff;
    std::int64_t createdUnix = 0;
    std::int64_t updatedUnix = 0;
    int staffReplyCount = 0;
    std::string lastStaffReply;
};

struct OnlineSupportTicketsResponse
{
    std::vector<OnlineSupportTicket> tickets;
};

struct OnlineCreateTicketRequest
{
    std::string subject;
    std::string message;
    std::string category;
    std::string priority;
};

struct OnlineAnnouncement
{
    std::string id;
    std::string title;
    std::string body;
    std::string severity;
    // 0 or 1, a number on the wire.
    int active = 0;
    std::int64_t startsUnix = 0;
    std::int64_t endsUnix = 0;
    std::string createdBy;
    std::int64_t createdUnix = 0;
};

struct OnlineAnnouncementsResponse
{
    std::vector<OnlineAnnouncement> announcements;
};
}
