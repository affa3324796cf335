/*
 * Checks the texture that holds the chosen gradient of each group, one band of rows below the
 * other. A change of choice is drawn into the existing texture, so whoever holds it sees the new
 * colours.
 */
#include "engine/base/Errors.h"
#include "people/gradients/GradientGroupTextureAsset.h"
#include "people/gradients/GradientTextureGenerator.h"

#include <gmock/gmock.h>

namespace Vorsk::Shared
{

namespace
{

// One colour key makes the gradient the same at every x.
GradientEntry Plain(float brightness)
{
    return {"", {.Colors = {{0, {brightness, brightness, brightness, 1}}}}};
}

} // namespace

TEST(GradientTextures, HoldTheChosenGradientOfEachGroup)
{
    const GradientLibrary library{{{"Skin", {{"Gray", GradientGroupTextureAsset::DefaultGradient()}}},
                                   {"Hair", {Plain(0), Plain(0.4f), Plain(1)}}}};
    GradientTextureGenerator generator(library, 3);
    const auto texture = generator.GenerateTexture();
    ASSERT_EQ(texture->Width(), 256);
    // Two groups of three rows each: Skin has rows 0 to 2, Hair rows 3 to 5.
    ASSERT_EQ(texture->Height(), 6);
    const auto at = [&](int x, int y)
    { return static_cast<int>(texture->Pixels()[static_cast<std::size_t>(y * 256 + x)].r); };
    EXPECT_THAT((std::vector{at(0, 0), at(128, 0), at(128, 2), at(255, 1)}),
                testing::ElementsAre(0, 128, 128, 255));
    // 0.4 gives 0.4 * 255 = 102. Choices outside the list go to its nearest end: 7 to the last
    // entry, -1 to the first.
    for (const auto& [chosen, brightness] : {std::pair(0, 0), {1, 102}, {7, 255}, {-1, 0}})
    {
        generator.SetEntryIndex(static_cast<int>(GradientGroup::Hair), chosen);
        EXPECT_EQ(generator.GenerateOrUpdateTexture(texture), texture);
        EXPECT_EQ(at(17, 3), brightness);
        EXPECT_EQ(at(17, 5), brightness);
    }
    // A height of 0 counts as one row for each group.
    EXPECT_EQ(GradientTextureGenerator(library, 0).GenerateTexture()->Height(), 2);

    // Group 6 is accepted although this library has just two groups; the limit lies at 7.
    EXPECT_NO_THROW(generator.SetEntryIndex(6, 1));
    EXPECT_THROW(generator.SetEntryIndex(7, 1), Engine::ArgumentOutOfRangeError);
}

} // namespace Vorsk::Shared
