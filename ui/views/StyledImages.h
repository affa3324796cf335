/*
 * Gives interface images a look that depends on the state of the game. An image carries the key of
 * its table entry; the lookup structs hold the tables and set the matching colouring or sprite
 * when a setup method is called. Images don't follow the game by themselves, so the setup has to
 * run again when difficulty, pet or team changes.
 */
#pragma once

#include "core/SerializedDictionary.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/interface/Image.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <utility>
#include <vector>

// Pictures that change with the difficulty of a level, its pet, and the team of a player.
namespace Vorsk::Shared
{

// Normal, Hard and SuperHard are also reached by a cast from LevelDifficulty, so their numbers
// have to stay equal to those of the difficulties. Pet is chosen by a flag instead.
enum class UIStyleSetup : std::int32_t
{
    Normal = 0,
    Hard = 1,
    SuperHard = 2,
    Pet = 3,
    AvatarSameTeam = 4,
    AvatarOppositeTeam = 5
};
BOOST_DESCRIBE_ENUM(UIStyleSetup, Normal, Hard, SuperHard, Pet, AvatarSameTeam, AvatarOppositeTeam)

enum class UIGradientType : std::int32_t
{
    Default = 0
};
BOOST_DESCRIBE_ENUM(UIGradientType, Default)

BOOST_DEFINE_FIXED_ENUM_CLASS(UILookupType, std::int32_t, GameAvatarContainer, GameTargetBanner,
                              GameBackground, GameBottomBar, GameBottomSettingBg, GameBottomBoosterBg,
                              GameBottomSettingIcon, GameBottomSettingButtonIcon, PopupBanner,
                              PopupBackground, SwipeBackground, StatsBackground, ProfileBackground,
                              ProfileFlagBorder, ProfileContent, ProfileDivider, ProfileStatsSmall,
                              ProfileNumberContainer, ProfileAvatar, ProfilePetStatTeam, NavBarBgDisabled,
                              NavBarBgEnabled)
static_assert(static_cast<int>(UILookupType::NavBarBgEnabled) == 21);

// Takes other colours.
class GradientImage : public Engine::Image
{
public:
    // Selects the list in UIGradientLookup; the style then selects the entry in it.
    UIGradientType gradientType = UIGradientType::Default;

    void SetMaterial(Engine::Asset<Engine::Coloring> mat) { Coloring = std::move(mat); }
};
BOOST_DESCRIBE_STRUCT(GradientImage, (Engine::Image), (gradientType))

// Becomes another picture.
class VorskImage : public Engine::Image
{
public:
    // The one key for all three tables of UISwapLookup, so a type may need an entry in more than
    // one of them.
    UILookupType lookupType = UILookupType::GameAvatarContainer;
};
BOOST_DESCRIBE_STRUCT(VorskImage, (Engine::Image), (lookupType))

struct UIGradientData
{
    UIStyleSetup style = UIStyleSetup::Normal;
    Engine::Asset<Engine::Coloring> mat;
};
BOOST_DESCRIBE_STRUCT(UIGradientData, (), (style, mat))

using UIGradientLookupDictionary = Core::SerializedDictionary<UIGradientType, std::vector<UIGradientData>>;

// content/lookups/UIGradients.json
struct UIGradientLookup
{
    UIGradientLookupDictionary lookup;

    void SetupImage(GradientImage& image, UIStyleSetup style) const;
    void SetupImage(GradientImage& image, Switcher::LevelDifficulty difficulty, bool isPet) const;
};
BOOST_DESCRIBE_STRUCT(UIGradientLookup, (), (lookup))

using UISwapLookupDictionary =
    Core::SerializedDictionary<UILookupType, std::vector<Engine::Asset<Engine::Sprite>>>;

// content/lookups/UISwaps.json
struct UISwapLookup
{
    // Read by position: difficulty 1 takes the second sprite, and a pet takes the fourth whatever
    // the difficulty.
    UISwapLookupDictionary uiLookup;           // normal, hard, very hard, with a pet
    UISwapLookupDictionary uiDifficultyLookup; // own team, other team
    UISwapLookupDictionary uiMainMenu;         // as usual, after the last level

    // Returns the sprite that SetupImage would set, without touching an image.
    Engine::Asset<Engine::Sprite> FetchSprite(UILookupType type, Switcher::LevelDifficulty difficulty,
                                              bool purpleTheme) const;
    void SetupImage(VorskImage& image, Switcher::LevelDifficulty difficulty, bool purpleTheme) const;
    void SetupEnemyImage(VorskImage& image, bool enemy) const;
    void SetupMainMenuImage(VorskImage& image, bool isEoc) const;
};
BOOST_DESCRIBE_STRUCT(UISwapLookup, (), (uiLookup, uiDifficultyLookup, uiMainMenu))

} // namespace Vorsk::Shared
