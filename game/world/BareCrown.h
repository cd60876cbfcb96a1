#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

// What is left of a broadleaf tree when its leaves have fallen: boughs that divide up to fine twigs, and the snow on
// them. In a bare wood everybody sees whether all trees stand alike, so there are several forms. Built at first use and
// kept for the whole run; the trunk's foot is at the origin.
namespace Vantreth
{
struct BareCrown
{
    static constexpr int Forms = 4;

    static Engine::Mesh& Branches(int form);
    static Engine::Mesh& Snow(int form);
};
}
