#pragma once

namespace Vantreth
{
// The pages of the interface, each named by what it is about.
enum class HudOverlay : int
{
    BuildingMenu,
    Store,
    Requests,
    Beacon,
    Trade,
    GuildAid,
    Visitor,
    Frontier,
    Research,
    Production,
    Agriculture,
    Family,
    Welfare,
    Services,
    ColonyEvent,
    Expedition,
    ResidentRoster,
    Housing,
    ResidentPlanner,
    ResidentProfile,
    NameEditor,
    Chronicle,
    ReturnReport,
    Settings,
    Online,
    Alerts,
    Stockpile,
    Count
};
}
