#pragma once

// How high everything lies above the centre of its tile. What rules and touches use stands a little above the ground;
// only what is drawn is drawn lower, so that it meets the ground and no bump of the land shows through it.
namespace Vantreth::Heights
{
// Where feet stand, of people as of animals.
constexpr float Standing = 0.08f;

constexpr float Resource = 0.18f;
// Trees and stones are drawn so much lower than their object.
constexpr float ResourceDepth = 0.22f;

constexpr float Building = 0.16f;
// The same of finished buildings, and of sites, whose ground plan must show above all bumps.
constexpr float BuildingDepth = 0.16f;
constexpr float SiteDepth = 0.12f;
}
