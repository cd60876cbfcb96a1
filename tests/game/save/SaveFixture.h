#pragma once

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "tests/engine/data/FolderFixture.h"
#include "tests/support/SavedColonies.h"

namespace Vantreth
{
// An account without a colony.
class SaveFixture : public FolderFixture, protected SavedColonies
{
protected:
    SaveFixture() { Enter("ada"); }

    LogCapture log;
};
}
