/*
 * Takes pictures of the same board with fewer and fewer layers and compares them pixel by pixel,
 * to measure how well pieces and overlays stand out. What changes between two pictures gives the
 * shape of the thing that was hidden; its brightness is then set against the pixels around it. The
 * pictures only fit together while nothing moves, so no step may come between them, and layers are
 * hidden in a fixed order because none is shown again.
 */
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
// The place in this list is also the row on the board, so a new ground needs another line in
// everyColorOnEachGround. Row 0 is the board itself and gets nothing laid on it.
constexpr Ground grounds[] = {{"board", None, Default},         {"lawn", Sand, Health1},
                              {"meadow", Sand, Health2},        {"thin ice", Ice, Health1},
                              {"thick ice", Ice, Health2},      {"a chain", Chain, Health1},
                              {"two chains", Chain, Health2},   {"a butterfly", Butterfly, Default},
                              {"a ladybird", LadyBug, Default}, {"an open ladybird", LadyBug, Health1}};
// Also the width of the picture below, from which the index of a cell is worked out.
constexpr int colors = 4;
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
    // Undoes the gamma of the screen, approximately, since the weights below apply to linear
    // light. They add up to 1, so white gives 1 and black 0.
    const auto linear = [](std::uint8_t value) { return std::pow(static_cast<float>(value) / 255, 2.2f); };
    return 0.2126f * linear(pixel.r) + 0.7152f * linear(pixel.g) + 0.0722f * linear(pixel.b);
}

// Of their order: the median is at a half.
float ValueAt(float part, std::vector<float> values)
{
    // With 100 values, a part of 0.75 picks index 75. The part must be below 1 and the list not
    // empty, or this would be the end. The list is a copy, because nth_element reorders it.
    const auto value = values.begin() + static_cast<std::ptrdiff_t>(static_cast<float>(values.size()) * part);
    std::ranges::nth_element(values, value);
    return *value;
}

} // namespace

class Contrast : public GameTest
{
protected:
    void OpenGrounds()
    {
        Switcher::LevelData level = Switcher::Testing::LevelFromPicture(everyColorOnEachGround);
        for (int row = 1; row < std::ssize(grounds); ++row)
            for (int column = 0; column < colors; ++column)
            {
                const Ground& ground = grounds[row];
                // Sand goes under the piece, into Base, and the others over it, into Overlay. The
                // piece in the cell stays.
                Switcher::GridCellData& cell =
                    level.Grid->Cells[GridCoordinate(column, row).GetIndex(colors)];
                (ground.Type == Sand ? cell.Base : cell.Overlay) =
                    Switcher::GridItemData{ground.Type, Switcher::GridColor::None, ground.Config};
            }
        Open(std::move(level));
        Step(30);
    }
    // Sand is no overlay and stays in sight, so it still counts as the ground of a piece.
    void HideOverlays()
    {
        for (GridItemView* view : Board().Owner().AllInTree<GridItemView>())
            if (view->Item().HasItemAttribute(Overlay))
                view->Owner().SetActive(false);
    }
    void HidePieces()
    {
        for (PieceGridItemView* piece : Board().Owner().AllInTree<PieceGridItemView>())
            piece->Foreground->SetEnabled(false);
    }

    // Between a piece and what is seen around it. Its shape is where the other two pictures differ.
    float Measure(GridCoordinate cell, const Engine::Texture& seen, const Engine::Texture& bare,
                  const Engine::Texture& empty, float part = 0.5f)
    {
        // The sum of the differences in red, green and blue, out of 765 at most. Smaller changes
        // count as ground.
        constexpr int different = 24;
        const Engine::Vec2f middle = ScreenAt(cell);
        // Not quite half the distance between two cells, so that the square around the middle
        // stays clear of the neighbors.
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
        // Sorted by brightness, because a piece may be darker or lighter than its ground. The part
        // applies to the piece only; the ground is taken at its median.
        const auto [dark, light] = std::minmax({ValueAt(part, piece), ValueAt(0.5f, ground)});
        // The usual contrast ratio: a luminance of 1 against 0.3 gives 1.05 / 0.35 = 3, just
        // enough.
        return (light + 0.05f) / (dark + 0.05f);
    }
};

TEST_F(Contrast, OfAPieceToItsGroundIsThreeToOne)
{
    OpenGrounds();
    const auto seen = Picture();
    HideOverlays();
    const auto bare = Picture();
    HidePieces();
    const auto empty = Picture();

    for (int row = 0; row < std::ssize(grounds); ++row)
        for (int column = 0; column < colors; ++column)
            EXPECT_GE(Measure({column, row}, *seen, *bare, *empty), 3)
                << "column " << column << " on " << grounds[row].Name;
}

// So that it can be found in the sun: the bright quarter of what lies over a piece.
TEST_F(Contrast, OfWhatLiesOverAPieceToTheBoardIsThreeToOne)
{
    OpenGrounds();
    HidePieces();
    // The pieces are already hidden, so this differs from the next picture by the overlays alone.
    // It serves Measure both as what is seen and as the picture with the shape.
    const auto seen = Picture();
    HideOverlays();
    const auto empty = Picture();

    // The bare board and sand have nothing over the piece, which would leave Measure without a
    // shape. One column is enough, as the colors are hidden.
    for (int row = 0; row < std::ssize(grounds); ++row)
        if (grounds[row].Type != None && grounds[row].Type != Sand)
            EXPECT_GE(Measure({0, row}, *seen, *seen, *empty, 0.75f), 3) << grounds[row].Name;
}

} // namespace Vorsk::Game::Testing
