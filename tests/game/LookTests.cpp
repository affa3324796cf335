#include "engine/stage/Texture.h"
#include "game/GameTest.h"

#include <cstdint>
#include <cstdlib>
#include <filesystem>

namespace Vorsk::Game::Testing
{

namespace
{

constexpr int block = 4; // pixels that count as one, so that a softer edge is no difference
constexpr int tolerance = 24;

Engine::Texture Shrink(const Engine::Texture& picture)
{
    Engine::Texture small(picture.Width() / block, picture.Height() / block);
    const auto pixels = small.Change();
    for (int y = 0; y < small.Height(); ++y)
        for (int x = 0; x < small.Width(); ++x)
        {
            int red = 0;
            int green = 0;
            int blue = 0;
            for (int i = 0; i < block * block; ++i)
            {
                const int place = (y * block + i / block) * picture.Width() + x * block + i % block;
                const Engine::Pixel& pixel = picture.Pixels()[static_cast<std::size_t>(place)];
                red += pixel.r;
                green += pixel.g;
                blue += pixel.b;
            }
            const auto mean = [](int sum) { return static_cast<std::uint8_t>(sum / (block * block)); };
            pixels[static_cast<std::size_t>(y * small.Width() + x)] = {mean(red), mean(green), mean(blue),
                                                                       255};
        }
    return small;
}

bool AreAlike(const Engine::Pixel& one, const Engine::Pixel& other)
{
    return std::abs(one.r - other.r) <= tolerance && std::abs(one.g - other.g) <= tolerance &&
           std::abs(one.b - other.b) <= tolerance;
}

} // namespace

// Set moments of a level beside the pictures in golden/. After a wanted change SWITCHER_NEW_PICTURES=1 puts
// the new ones there; look at them before you commit them.
class Look : public GameTest
{
protected:
    void ExpectPicture(const std::string& name)
    {
        const std::filesystem::path file =
            std::filesystem::path(__FILE__).parent_path() / "golden" / (name + ".png");
        const Engine::Texture seen = Shrink(*Picture());
        if (std::getenv("SWITCHER_NEW_PICTURES"))
            Engine::WriteFileSafely(file, seen.ToPng());
        const auto text = Engine::ReadFile(file);
        ASSERT_TRUE(text) << file;
        const auto golden = Engine::Texture::FromPng(*text);
        ASSERT_EQ(golden->Pixels().size(), seen.Pixels().size());

        std::size_t different = 0;
        for (std::size_t i = 0; i < seen.Pixels().size(); ++i)
            different += AreAlike(seen.Pixels()[i], golden->Pixels()[i]) ? 0 : 1;
        if (different * 200 > seen.Pixels().size())
        {
            Show(name);
            ADD_FAILURE() << name << " looks different in " << different
                          << " places. The new picture is in the folder \"seen\" beside this program.";
        }
    }
};

TEST_F(Look, OfASwap)
{
    Open(1);
    Step(20);
    ExpectPicture("level");
    flow.Stage.Input.Press(0, ScreenAt({2, 1}));
    Step();
    flow.Stage.Input.Move(0, ScreenAt({3, 1}));
    Step(6);
    ExpectPicture("swap");
}

TEST_F(Look, OfAWin)
{
    Open(1);
    while (!Controller().Level().Goals.IsLevelCompleted())
        Controller().Level().Goals.Decrement(Switcher::GridItemType::Piece, Switcher::GridColor::Red);
    Step(60);
    ExpectPicture("praise");
}

} // namespace Vorsk::Game::Testing
