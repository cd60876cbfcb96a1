#include "game/save/SaveText.h"

#include "engine/data/Hash.h"
#include "engine/data/Json.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/Engine.h"
#include "game/save/VantrethSaveData.h"

#include <simdjson.h>

namespace Vantreth
{
namespace
{
constexpr std::string_view Marker = "VANTRETH_COLONY";
constexpr std::string_view HashKey = "\"IntegrityHash\"";
constexpr std::string_view WhiteSpace = " \t\r\n";
// Older records carry neither marker nor hash.
constexpr int FirstHashedVersion = 182;

std::size_t EndOfString(std::string_view text, std::size_t at)
{
    while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
    return at;
}

// The compact text with an empty hash, as it was when it was hashed; a failure when it cannot be had.
std::string RestoreHashedText(std::string_view text, std::string& hashed)
{
    const std::size_t key = text.find(HashKey);
    if (key == std::string_view::npos) return "The save integrity field was missing.";
    const std::size_t colon = text.find_first_not_of(WhiteSpace, key + HashKey.size());
    if (colon == std::string_view::npos || text[colon] != ':') return "The save integrity field was malformed.";
    const std::size_t quote = text.find_first_not_of(WhiteSpace, colon + 1);
    if (quote == std::string_view::npos || text[quote] != '"') return "The save integrity value was malformed.";
    const std::size_t end = EndOfString(text, quote + 1);
    if (end >= text.size()) return "The save integrity value was incomplete.";

    std::string emptied;
    emptied.reserve(text.size());
    emptied.append(text.substr(0, quote + 1)).append(text.substr(end));
    hashed.resize(emptied.size());
    std::size_t length = 0;
    if (simdjson::minify(emptied.data(), emptied.size(), hashed.data(), length) != simdjson::SUCCESS)
        return "The save JSON contained an incomplete string.";
    hashed.resize(length);
    return {};
}

std::string CheckIntegrity(std::string_view text, const VantrethSaveData& record)
{
    if (record.SaveSchemaMarker != Marker) return "The save schema marker was missing.";
    if (IsBlank(record.IntegrityHash)) return "The save integrity hash was missing.";
    std::string hashed;
    if (std::string failure = RestoreHashedText(text, hashed); !failure.empty()) return failure;
    if (!EqualIgnoringCase(Sha256::HexOf(hashed), record.IntegrityHash))
        return "The save integrity hash did not match.";
    return {};
}

// Some builds saved one field more and called that version 186. All else is as ever, so the field is passed over. A
// later build's colony does not have it.
bool HasOneFieldMore(std::string_view text, const VantrethSaveData& record)
{
    std::string compact;
    return record.Version == 186 && RestoreHashedText(text, compact).empty() &&
           compact.find("\"SuppliesBought\":") != std::string::npos;
}
}

std::string WriteSaveText(VantrethSaveData& record)
{
    record.Version = SaveVersion;
    record.SaveSchemaMarker = Marker;
    record.IntegrityHash.clear();
    std::string text = WriteJson(record, JsonLayout::Indented);

    std::string hashed;
    RestoreHashedText(text, hashed);
    record.IntegrityHash = Sha256::HexOf(hashed);
    const std::size_t quote = text.find('"', text.find(HashKey) + HashKey.size());
    text.insert(quote + 1, record.IntegrityHash);
    return text;
}

SaveReading ReadSaveText(std::string_view text)
{
    if (IsBlank(text)) return {nullptr, "The snapshot was empty."};

    const auto record = std::make_shared<VantrethSaveData>();
    record->SaveSchemaMarker.clear();
    const JsonOutcome outcome = ReadJson(text, *record);
    if (!outcome.IsReadable) return {nullptr, "The snapshot JSON was unreadable: " + outcome.Error};
    if (!outcome.HasRecord) return {nullptr, "The snapshot contained no colony data."};

    std::string failure;
    if (record->Version >= FirstHashedVersion) failure = CheckIntegrity(text, *record);
    if (failure.empty() && HasOneFieldMore(text, *record)) record->Version = SaveVersion;
    if (failure.empty() && record->Version > SaveVersion)
    {
        return {nullptr, Fill("Save version {0} is newer than supported version {1}.", record->Version, SaveVersion),
                true};
    }
    if (failure.empty()) failure = FindImplausible(*record);
    if (failure.empty()) failure = MoveOntoTodaysWorld(*record);
    if (!failure.empty()) return {nullptr, failure};
    ApplyRulesForOldSaves(*record);
    return {record, {}};
}
}
