#pragma once

#include "engine/data/Files.h"
#include "engine/data/Hash.h"
#include "engine/data/Json.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"

#include <memory>
#include <string>

namespace Vantreth
{
using Service = VantrethSaveService;

// An account and its colonies, which are told apart by their wood.
struct SavedColonies
{
    // The same account anew, as after a start of the program.
    static void Enter(const std::string& account)
    {
        Service::SetAccountScope("nobody");
        Service::SetAccountScope(account);
    }

    static VantrethSaveData Colony(int wood)
    {
        VantrethSaveData colony;
        colony.Seed = 4711;
        colony.Wood = wood;
        colony.Settlers = {std::make_shared<SettlerSaveData>()};
        colony.Settlers[0]->Id = "ada";
        return colony;
    }

    static bool Save(int wood)
    {
        VantrethSaveData colony = Colony(wood);
        return Service::Save(colony);
    }

    // What the account's file holds; none without one that can be read.
    static std::shared_ptr<VantrethSaveData> Saved()
    {
        return ReadSaveText(Files::ReadText(Service::SavePath())).Record;
    }

    // −1 when there is no colony.
    static int LoadWood()
    {
        const std::shared_ptr<VantrethSaveData> loaded = Service::Load();
        return loaded ? loaded->Wood : -1;
    }

    static int WoodIn(const std::string& path)
    {
        if (!Files::Exists(path)) return -1;
        const SaveReading reading = ReadSaveText(Files::ReadText(path));
        return reading.Record ? reading.Record->Wood : -2;
    }

    // A text as an earlier or later build would have written it.
    static std::string TextOfVersion(VantrethSaveData colony, int version)
    {
        colony.Version = version;
        colony.IntegrityHash.clear();
        colony.IntegrityHash = Sha256::HexOf(WriteJson(colony));
        return WriteJson(colony, JsonLayout::Indented);
    }
};
}
