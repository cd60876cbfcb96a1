#include "tests/game/hud/panels/PagePictures.h"

#include "engine/input/Screen.h"
#include "tests/support/FullColony.h"

#include <algorithm>

namespace Vantreth
{
PagePictures::PagePictures()
{
    Record = FullColony(12345, Clock.UtcSeconds());
    // The longest that a player may choose.
    for (std::size_t i = 0; const char* name : {"Wilhelmina Quartey", "Bartholomew Mayhem", "Marguerite Oakwood"})
        Record.Settlers[4 + i++]->DisplayName = name;
    Record.Raiders.clear();
    std::erase_if(Record.Wildlife, [](const WildlifeSaveData& animal) { return IsHostile(animal.Kind); });
    Record.RaiderNextEventUnix = Record.FrontierNextIncursionUnix = Clock.UtcSeconds() + 40'000;
}

void PagePictures::BeginAnew()
{
    End();
    Record = firstDays;
}

void PagePictures::Remove(BuildingKind kind)
{
    std::erase_if(Record.Buildings, [kind](const auto& building) { return building->Kind == kind; });
}

VantrethHud& PagePictures::OpenHud()
{
    Settle();
    for (SettlerAgent* resident : Game->Settlers()) resident->SetUpdating(false);
    return PlayedPages::OpenHud();
}

void PagePictures::LookAtPage(HudOverlay page, const std::string& name)
{
    Game->Hud->Open(page);
    EXPECT_TRUE(Game->Hud->IsOpen(page)) << name;
    Look(name);
    Game->Hud->Close(page);
}

void PagePictures::ScrollToEnd()
{
    // More notches than any list is long.
    Wheel(-200, {static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2});
}
}
