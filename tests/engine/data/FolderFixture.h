#pragma once

#include "tests/support/PrivateFolder.h"

#include <gtest/gtest.h>

namespace Engine
{
// One test with its own private data folder.
class FolderFixture : public testing::Test
{
    PrivateFolder own;

protected:
    const std::string& folder = own.Path;
};
}
