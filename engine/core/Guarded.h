#pragma once

#include "engine/core/Log.h"

#include <exception>
#include <string>

// Calls foreign code. An exception that leaves it is logged and ends only that call; the frame goes on.
namespace Engine
{
template <class Call>
bool Guarded(const char* what, Call&& call)
{
    try
    {
        call();
        return true;
    }
    catch (const std::exception& failure)
    {
        LogError(std::string(what) + " failed: " + failure.what());
    }
    catch (...)
    {
        LogError(std::string(what) + " failed.");
    }
    return false;
}
}
