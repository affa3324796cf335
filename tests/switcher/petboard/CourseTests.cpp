#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "switcher/petboard/TestPetBoard.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

// Every file in courses/ is a small level of the pet board with its printed course, to be read and checked by
// people. It begins with what it shows, settings and the board; the lines that begin with > are played:
//
// - "> move 3 Red at 4": the player's match sends three red pieces up column 4, and the board takes its turn
// - "> fire 2 Blue at 4": pieces that leave by themselves
// - "> missile": a missile strikes what is in the pet's way
// - "> key": a lock's key has reached the floor of the match-3 board
//
// Everything else below the board is printed by the test. Run it with PRINT_COURSES=1 to write the files
// anew.
using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestPetBoard;

namespace
{

const std::filesystem::path courses = "tests/switcher/petboard/courses";

std::vector<std::string> FindCourses()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(courses))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

std::string ReadText(const std::filesystem::path& path)
{
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

GridColor ReadColor(const std::string& name)
{
    for (const auto& color : Engine::NamedValues<GridColor>)
        if (color.Name == name)
            return color.Value;
    throw std::invalid_argument("No colour: " + name);
}

void Play(TestPetBoard& test, const std::string& line)
{
    std::istringstream words(line);
    std::string verb, colorName, at;
    int count = 0, column = 0;
    words >> verb >> count >> colorName >> at >> column;
    if (verb == "move")
        test.Move(ReadColor(colorName), column, count);
    else if (verb == "fire")
        test.Fire(ReadColor(colorName), column, count);
    else if (verb == "missile")
    {
        IPetInteractionContext& pet = test.Board.GetInteractionContext();
        ZandorItem* target = pet.GetMissileTarget();
        ASSERT_TRUE(target) << "Nothing is in the pet's way";
        pet.DamageMissileTarget(*target);
        pet.ClearBookkeeping(*target);
    }
    else if (verb == "key")
    {
        const auto items = test.Board.GetPetItemManager().ItemCache().GetItems();
        const auto lock = std::ranges::find(items, PetItemType::LockObstacle, &ZandorItem::Type);
        ASSERT_NE(lock, items.end()) << "There is no lock";
        test.Board.GetInteractionContext().OpenLock(**lock);
    }
    else if (verb != "start")
        FAIL() << "Cannot play: " << line;
}

// Until nothing has moved for so long that nothing will.
void Settle(TestPetBoard& test)
{
    constexpr int longestPause = 60;
    constexpr int longestTurn = 1000;
    int quietTicks = 0;
    for (int i = 0; i < longestTurn && quietTicks < longestPause; ++i)
    {
        test.Tick();
        quietTicks = test.Board.IsIdleIgnorePending() ? quietTicks + 1 : 0;
    }
}

std::string PlayTurn(TestPetBoard& test, const std::string& line)
{
    test.Notes.clear();
    const int start = test.TickCount;
    Play(test, line);
    Settle(test);
    std::string course = "> " + line + '\n';
    for (const auto& [tick, what] : test.Notes)
        course += "    tick " + std::to_string(tick - start) + ": " + what + '\n';
    return course + test.Picture() + '\n';
}

std::string PlayCourse(const std::string& text)
{
    std::istringstream lines(text);
    std::string line, head, picture;
    ZandorModeType mode = ZandorModeType::Save;
    MetaSettings settings;
    while (std::getline(lines, line) && !line.starts_with('>'))
    {
        if (line.starts_with("settings "))
            settings = Engine::FromJson<MetaSettings>(line.substr(line.find(' ')));
        else if (line == "lure")
            mode = ZandorModeType::Lure;
        else if (line.starts_with("  "))
            picture += line + '\n';
        head += line + '\n';
    }
    TestPetBoard test(picture, mode, settings);
    test.Board.Start(test.Board.PostStartInvoke());
    std::string course = head;
    do
        if (line.starts_with("> "))
            course += PlayTurn(test, line.substr(2));
    while (std::getline(lines, line));
    return course;
}

} // namespace

class PetBoardCourse : public testing::TestWithParam<std::string>
{
};

TEST_P(PetBoardCourse, IsAsPrinted)
{
    const std::filesystem::path path = courses / (GetParam() + ".txt");
    const std::string printed = ReadText(path);
    const std::string played = PlayCourse(printed);
    if (std::getenv("PRINT_COURSES"))
        std::ofstream(path) << played;
    else
        EXPECT_EQ(played, printed);
}

INSTANTIATE_TEST_SUITE_P(All, PetBoardCourse, testing::ValuesIn(FindCourses()),
                         [](const auto& course) { return course.param; });
