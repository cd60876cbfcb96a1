#pragma once

#include "engine/data/Json.h"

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

    JSON_FIELDS(OnlineClientConfiguration, platform, minimumVersionCode, latestVersionCode, downloadUrl, message,
                serverUnix)
};

struct OnlineProviderFlags
{
    bool password = false;
    bool google = false;
    bool apple = false;

    JSON_FIELDS(OnlineProviderFlags, password, google, apple)
};

struct OnlineProviderConfiguration
{
    OnlineProviderFlags providers;
    std::string googleClientId;
    bool emailDelivery = false;
    // The folder of its letters, from a service that sends none.
    std::string outbox;

    JSON_FIELDS(OnlineProviderConfiguration, providers, googleClientId, emailDelivery, outbox)
};

struct OnlineError
{
    std::string code;
    std::string message;

    JSON_FIELDS(OnlineError, code, message)
};

struct OnlineErrorEnvelope
{
    OnlineError error;

    JSON_FIELDS(OnlineErrorEnvelope, error)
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

    JSON_FIELDS(OnlinePublicColony, name, summary, level, population, daysSurvived, season, founderNames, buildingCount,
                familyGenerations, beaconLevel)
};

struct OnlineCloudMetadata
{
    bool hasPayload = false;
    // Without one the answer is incomplete, and nothing may follow from it.
    int revision = -1;
    std::int64_t sequence = 0;
    std::string checksum;
    std::int64_t updatedUnix = 0;
    // The whole save text, and only when the copy itself was asked for.
    std::string payload;
    std::string compression;
    std::int64_t storedBytes = 0;
    std::int64_t uncompressedBytes = 0;

    JSON_FIELDS(OnlineCloudMetadata, hasPayload, revision, sequence, checksum, updatedUnix, payload, compression,
                storedBytes, uncompressedBytes)
};

struct OnlineCloudUploadRequest
{
    std::string payload;
    std::int64_t sequence = 0;
    int expectedRevision = 0;
    std::string checksum;

    JSON_FIELDS(OnlineCloudUploadRequest, payload, sequence, expectedRevision, checksum)
};

// ---- Accounts and sign-in

struct OnlineAuthRequest
{
    std::string username;
    std::string password;
    std::string email;
    std::string displayName;

    JSON_FIELDS(OnlineAuthRequest, username, password, email, displayName)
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

    JSON_FIELDS(OnlineAccount, id, username, displayName, email, emailVerified, bio, createdUnix, lastSeenUnix, clanId,
                clanName, clanRole, publicColony, cloud)
};

struct OnlineAuthResponse
{
    std::string token;
    std::int64_t expiresUnix = 0;
    std::optional<OnlineAccount> account;

    JSON_FIELDS(OnlineAuthResponse, token, expiresUnix, account)
};

struct OnlineWallet
{
    int gold = 0;
    int premium = 0;
    int revision = 0;

    JSON_FIELDS(OnlineWallet, gold, premium, revision)
};

struct OnlineMeResponse
{
    std::optional<OnlineAccount> account;
    std::optional<OnlineWallet> wallet;

    JSON_FIELDS(OnlineMeResponse, account, wallet)
};

struct OnlineDeviceAuthStartResponse
{
    std::string requestId;
    std::string userCode;
    std::string verificationUrl;
    std::int64_t expiresUnix = 0;
    int pollSeconds = 0;

    JSON_FIELDS(OnlineDeviceAuthStartResponse, requestId, userCode, verificationUrl, expiresUnix, pollSeconds)
};

struct OnlineDeviceAuthStatusRequest
{
    std::string requestId;

    JSON_FIELDS(OnlineDeviceAuthStatusRequest, requestId)
};

struct OnlineDeviceAuthStatusResponse
{
    bool pending = false;
    std::int64_t expiresUnix = 0;
    std::string token;
    std::int64_t expiresUnixSession = 0;
    std::optional<OnlineAccount> account;

    JSON_FIELDS(OnlineDeviceAuthStatusResponse, pending, expiresUnix, token, expiresUnixSession, account)
};

struct OnlineEmailVerificationRequest
{
    std::string email;

    JSON_FIELDS(OnlineEmailVerificationRequest, email)
};

struct OnlinePasswordResetRequest
{
    std::string account;

    JSON_FIELDS(OnlinePasswordResetRequest, account)
};

// ---- Play session and presence

struct OnlinePlaySessionResponse
{
    bool active = false;
    std::int64_t leaseUntilUnix = 0;
    int heartbeatSeconds = 0;

    JSON_FIELDS(OnlinePlaySessionResponse, active, leaseUntilUnix, heartbeatSeconds)
};

struct OnlineHeartbeatResponse
{
    std::int64_t serverUnix = 0;
    std::int64_t onlineUntilUnix = 0;
    std::int64_t playSessionLeaseUntilUnix = 0;

    JSON_FIELDS(OnlineHeartbeatResponse, serverUnix, onlineUntilUnix, playSessionLeaseUntilUnix)
};

// ---- Profiles and friends

struct OnlineProfileUpdateRequest
{
    std::string displayName;
    std::string bio;
    OnlinePublicColony publicColony;

    JSON_FIELDS(OnlineProfileUpdateRequest, displayName, bio, publicColony)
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

    JSON_FIELDS(OnlinePlayerProfile, id, username, displayName, bio, online, lastSeenUnix, publicColony, isSelf,
                friendStatus, direction, visitMode, canModify)
};

struct OnlineFriendsResponse
{
    std::vector<OnlinePlayerProfile> friends;

    JSON_FIELDS(OnlineFriendsResponse, friends)
};

struct OnlineFriendRequest
{
    std::string playerId;

    JSON_FIELDS(OnlineFriendRequest, playerId)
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

    JSON_FIELDS(OnlineOwnedSettler, id, offerId, displayName, title, appearanceSeed, rarity, bonusKind, bonusPercent,
                goldValue, source, tradeable, listed, acquiredUnix)
};

struct OnlineOwnedSettlersResponse
{
    std::vector<OnlineOwnedSettler> settlers;

    JSON_FIELDS(OnlineOwnedSettlersResponse, settlers)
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

    JSON_FIELDS(OnlineStoreOffer, offerId, displayName, title, appearanceSeed, rarity, bonusKind, bonusPercent,
                goldValue, priceGold, tradeable)
};

struct OnlineStoreOffersResponse
{
    int day = 0;
    std::int64_t refreshUnix = 0;
    std::vector<OnlineStoreOffer> offers;

    JSON_FIELDS(OnlineStoreOffersResponse, day, refreshUnix, offers)
};

struct OnlinePurchaseSettlerRequest
{
    std::string offerId;
    std::string idempotencyKey;

    JSON_FIELDS(OnlinePurchaseSettlerRequest, offerId, idempotencyKey)
};

struct OnlinePurchaseSettlerResponse
{
    std::optional<OnlineOwnedSettler> settler;
    std::optional<OnlineWallet> wallet;

    JSON_FIELDS(OnlinePurchaseSettlerResponse, settler, wallet)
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

    JSON_FIELDS(OnlineClan, id, name, description, ownerId, createdUnix, goldBank, memberCount)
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

    JSON_FIELDS(OnlineClanMember, userId, role, joinedUnix, donatedGold, username, displayName, lastSeenUnix, online)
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

    JSON_FIELDS(OnlineClanGoal, id, clanId, title, target, progress, startsUnix, endsUnix, completed)
};

struct OnlineClanDetailsResponse
{
    // None for a player without a clan.
    std::optional<OnlineClan> clan;
    std::vector<OnlineClanMember> members;
    std::vector<OnlineClanGoal> goals;

    JSON_FIELDS(OnlineClanDetailsResponse, clan, members, goals)
};

struct OnlineClanCreateRequest
{
    std::string name;
    std::string description;

    JSON_FIELDS(OnlineClanCreateRequest, name, description)
};

struct OnlineClanMessage
{
    std::string id;
    std::string userId;
    std::string displayName;
    std::string body;
    std::int64_t createdUnix = 0;

    JSON_FIELDS(OnlineClanMessage, id, userId, displayName, body, createdUnix)
};

struct OnlineClanMessagesResponse
{
    std::vector<OnlineClanMessage> messages;

    JSON_FIELDS(OnlineClanMessagesResponse, messages)
};

struct OnlineClanMessageRequest
{
    std::string message;

    JSON_FIELDS(OnlineClanMessageRequest, message)
};

struct OnlineClanDonationRequest
{
    int amount = 0;
    std::string idempotencyKey;

    JSON_FIELDS(OnlineClanDonationRequest, amount, idempotencyKey)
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

    JSON_FIELDS(OnlineMarketSettlerSummary, displayName, title, appearanceSeed, rarity, bonusKind, bonusPercent,
                goldValue)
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

    JSON_FIELDS(OnlineMarketListing, id, settlerId, sellerId, sellerName, askingGold, listingFee, status, createdUnix,
                expiresUnix, settler)
};

struct OnlineMarketResponse
{
    std::vector<OnlineMarketListing> listings;

    JSON_FIELDS(OnlineMarketResponse, listings)
};

struct OnlineMarketListRequest
{
    std::string settlerId;
    int askingGold = 0;
    std::string idempotencyKey;

    JSON_FIELDS(OnlineMarketListRequest, settlerId, askingGold, idempotencyKey)
};

struct OnlineIdempotentRequest
{
    std::string idempotencyKey;

    JSON_FIELDS(OnlineIdempotentRequest, idempotencyKey)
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

    JSON_FIELDS(OnlineSupportTicket, id, subject, category, priority, status, assignedStaff, createdUnix, updatedUnix,
                staffReplyCount, lastStaffReply)
};

struct OnlineSupportTicketsResponse
{
    std::vector<OnlineSupportTicket> tickets;

    JSON_FIELDS(OnlineSupportTicketsResponse, tickets)
};

struct OnlineCreateTicketRequest
{
    std::string subject;
    std::string message;
    std::string category;
    std::string priority;

    JSON_FIELDS(OnlineCreateTicketRequest, subject, message, category, priority)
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

    JSON_FIELDS(OnlineAnnouncement, id, title, body, severity, active, startsUnix, endsUnix, createdBy, createdUnix)
};

struct OnlineAnnouncementsResponse
{
    std::vector<OnlineAnnouncement> announcements;

    JSON_FIELDS(OnlineAnnouncementsResponse, announcements)
};
}
