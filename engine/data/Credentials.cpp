/*
 * Stores small secrets in the desktop's secret service through libsecret, with a copy in memory
 * for the run. Each entry is keyed by the data folder and a name. Get asks the service only for
 * what memory lacks; Set and Delete change memory first and then the service, so the program goes
 * on with the new value even if the service fails. Report keeps the outcome of the last call for
 * AreKept.
 */
#include "engine/data/Credentials.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <cstdlib>
#include <filesystem>
#include <libsecret/secret.h>
#include <map>

namespace Engine
{
namespace
{
constexpr SecretSchema Schema = {
    .name = "game.credential",
    .flags = SECRET_SCHEMA_NONE,
    .attributes = {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"name", SECRET_SCHEMA_ATTRIBUTE_STRING}},
    .reserved = 0,
    .reserved1 = nullptr,
    .reserved2 = nullptr,
    .reserved3 = nullptr,
    .reserved4 = nullptr,
    .reserved5 = nullptr,
    .reserved6 = nullptr,
    .reserved7 = nullptr};

struct Place
{
    // The canonical path lets two spellings of one folder, such as a relative and an absolute one,
    // share their entries; weakly_canonical also accepts a folder that does not exist yet.
    explicit Place(std::string_view name)
        : Folder(std::filesystem::weakly_canonical(Files::Folder()).string()), Name(name)
    {}

    auto operator<=>(const Place&) const = default;

    std::string Folder;
    std::string Name;
};

std::map<Place, std::string> remembered;
bool hasFailed = false;

// Without a bus there is no service, and merely asking would start one.
bool HasService()
{
    const auto isSet = [](const char* variable) {
        const char* const value = std::getenv(variable);
        return value && *value;
    };
    if (isSet("DBUS_SESSION_BUS_ADDRESS") || isSet("SECRET_BACKEND")) return true;
    return isSet("XDG_RUNTIME_DIR") && Files::Exists(std::string(std::getenv("XDG_RUNTIME_DIR")) + "/bus");
}

void Report(const char* act, GError* error)
{
    // Follows the last call alone: a success after a failure clears it.
    hasFailed = error;
    if (!error) return;
    LogWarning(std::string("The secret service could not ") + act + " a credential: " + error->message);
    g_error_free(error);
}
}

std::string Credentials::Get(std::string_view name)
{
    const Place place(name);
    if (const auto found = remembered.find(place); found != remembered.end()) return found->second;
    if (!HasService()) return {};

    GError* error = nullptr;
    char* const value = secret_password_lookup_sync(&Schema, nullptr, &error, "folder", place.Folder.c_str(), "name",
                                                    place.Name.c_str(), nullptr);
    Report("read", error);
    // value is null when nothing was found or the call failed, and a string must not be built from
    // null.
    const std::string result = value ? value : "";
    secret_password_free(value);
    // Also when there is none: the service may ask the player for a password each time.
    remembered[place] = result;
    return result;
}

void Credentials::Set(std::string_view name, std::string_view value)
{
    const Place place(name);
    remembered[place] = value;
    if (!HasService()) return;

    GError* error = nullptr;
    secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, place.Name.c_str(), remembered[place].c_str(),
                               nullptr, &error, "folder", place.Folder.c_str(), "name", place.Name.c_str(), nullptr);
    Report("store", error);
}

void Credentials::Delete(std::string_view name)
{
    const Place place(name);
    // Left as an empty entry rather than erased, so that a later Get is answered from memory and
    // does not ask the service.
    remembered[place].clear();
    if (!HasService()) return;

    GError* error = nullptr;
    secret_password_clear_sync(&Schema, nullptr, &error, "folder", place.Folder.c_str(), "name", place.Name.c_str(),
                               nullptr);
    Report("delete", error);
}

bool Credentials::AreKept() { return HasService() && !hasFailed; }
}
