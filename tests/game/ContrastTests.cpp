#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/PieceGridItemView.h"
#include "switcher/BoardPicture.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdlib>
#include <iterator>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using enum Switcher::GridItemType;
using enum Switcher::GridItemConfig;
using Switcher::GridCoordinate;

// What lies under or over a piece, from the lowest row on.
struct Ground
{
    const char* Name;
    Switcher::GridItemType Type;
    Switcher::GridItemConfig Config;
};
constexpr Ground grounds[] = {{"board", None, Default},         {"lawn", Sand, Health1},
                              {"meadow", Sand, Health2},        {"thin ice", Ice, Health1},
                              {"thick ice", Ice, Health2},      {"a chain", Chain, Health1},
                              {"two chains", Chain, Health2},   {"a butterfly", Butterfly, Default},
                              {"a ladybird", LadyBug, Default}, {"an open ladybird", LadyBug, Health1}};
constexpr char everyColorOnEachGround[] = R"(
    R B G Y
    G Y R B
    R B G Y
    G Y R B
    R B G Y
    G Y R B
    R B G Y
    G Y R B
    R B G Y
    G Y R B)";

float LuminanceOf(const Engine::Pixel& pixel)
{
    const auto linear = [](std::uint8_t value) { return std::pow(static_cast<float>(value) / 255, 2.2f); };
    return 0.2126f * linear(pixel.r) + 0.7152f * linear(pixel.g) + 0.0722f * linear(pixel.b);
}

float MedianOf(std::vector<float> values)
{
    const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
    std::ranges::nth_element(values, middle);
    return *middle;
}

} // namespace

class Contrast : public GameTest
{
protected:
    // Between a piece and what is seen around it. Its shape is where the other two pictures differ.
    float Measure(GridCoordinate cell, const Engine::Texture& seen, const Engine::Texture& bare,
                  const Engine::Texture& empty)
    {
        constexpr int different = 24;
        const Engine::Vec2f middle = ScreenAt(cell);
        const float half = (ScreenAt({1, 0}).x - ScreenAt({0, 0}).x) * 0.48f;
        std::vector<float> piece;
        std::vector<float> ground;
        for (int y = static_cast<int>(middle.y - half); y < static_cast<int>(middle.y + half); ++y)
            for (int x = static_cast<int>(middle.x - half); x < static_cast<int>(middle.x + half); ++x)
            {
                const auto index = static_cast<std::size_t>(y * seen.Width() + x);
                const Engine::Pixel& with = bare.Pixels()[index];
                const Engine::Pixel& without = empty.Pixels()[index];
                const int change = std::abs(with.r - without.r) + std::abs(with.g - without.g) +
                                   std::abs(with.b - without.b);
                (change > different ? piece : ground).push_back(LuminanceOf(seen.Pixels()[index]));
            }
        const auto [dark, light] = std::minmax({MedianOf(piece), MedianOf(ground)});
        return (light + 0.05f) / (dark + 0.05f);
    }
};

TEST_F(Contrast, OfAPieceToItsGroundIsThreeToOne)
{
    Switcher::LevelData level = Switcher::Testing::LevelFromPicture(everyColorOnEachGround);
    const int width = level.Grid->Width;
    for (int row = 1; row < std::ssize(grounds); ++row)
        for (int column = 0; column < width; ++column)
        {
            const Ground& ground = grounds[row];
            Switcher::GridCellData& cell = level.Grid->Cells[GridCoordinate(column, row).GetIndex(width)];
            (ground.Type == Sand ? cell.Base : cell.Overlay) =
                Switcher::GridItemData{ground.Type, Switcher::GridColor::None, ground.Config};
        }
    Open(std::move(level));
    Step(30);

    const auto seen = Picture();
    for (GridItemView* view : Board().Owner().AllInTree<GridItemView>())
        if (view->Item().HasItemAttribute(Overlay))
            view->Owner().SetActive(false);
    const auto bare = Picture();
    for (PieceGridItemView* piece : Board().Owner().AllInTree<PieceGridItemView>())
        piece->Foreground->SetEnabled(false);
    const auto empty = Picture();

    for (int row = 0; row < std::ssize(grounds); ++row)
        for (int column = 0; column < width; ++column)
            EXPECT_GE(Measure({column, row}, *seen, *bare, *empty), 3)
                << "column " << column << " on " << grounds[row].Name;
}

} // namespace Vorsk::Game::Testing
