/*
 * Checks Sha256 against the published digests of two short texts, and that adding a text in pieces
 * changes nothing.
 */
#include "engine/data/Hash.h"

#include <gtest/gtest.h>

namespace Engine
{
TEST(HashTest, GivesTheStandardsValues)
{
    EXPECT_EQ(Sha256::HexOf(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(Sha256::HexOf("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");

    Sha256 pieces;
    pieces.Add("a");
    pieces.Add("");
    pieces.Add("bc");
    EXPECT_EQ(pieces.Finish(), Sha256::Of("abc"));
}
}
