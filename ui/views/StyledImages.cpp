/*
 * Finds the colouring or sprite for an image by the type stored in the image itself, then by
 * style, difficulty, team or progress, and puts it on the image. The sprite lists are read by
 * position, so their order matters.
 */
#include "ui/views/StyledImages.h"

namespace Vorsk::Shared
{

void UIGradientLookup::SetupImage(GradientImage& image, UIStyleSetup style) const
{
    // Without an entry for the style the image keeps its colouring; with several, the last one
    // wins.
    for (const UIGradientData& data : lookup.at(image.gradientType))
        if (data.style == style)
            image.SetMaterial(data.mat);
}

void UIGradientLookup::SetupImage(GradientImage& image, Switcher::LevelDifficulty difficulty,
                                  bool isPet) const
{
    // A pet hides the difficulty: a hard level with a pet is coloured as Pet.
    SetupImage(image, isPet ? UIStyleSetup::Pet : static_cast<UIStyleSetup>(difficulty));
}

Engine::Asset<Engine::Sprite>
UISwapLookup::FetchSprite(UILookupType type, Switcher::LevelDifficulty difficulty, bool purpleTheme) const
{
    // Place 3 is the pet's sprite, after those of the difficulties; a list that is too short makes
    // at() throw.
    return uiLookup.at(type).at(purpleTheme ? 3 : static_cast<std::size_t>(difficulty));
}

void UISwapLookup::SetupImage(VorskImage& image, Switcher::LevelDifficulty difficulty, bool purpleTheme) const
{
    image.Picture = FetchSprite(image.lookupType, difficulty, purpleTheme);
}

void UISwapLookup::SetupEnemyImage(VorskImage& image, bool enemy) const
{
    image.Picture = uiDifficultyLookup.at(image.lookupType).at(enemy ? 1 : 0);
}

void UISwapLookup::SetupMainMenuImage(VorskImage& image, bool isEoc) const
{
    image.Picture = uiMainMenu.at(image.lookupType).at(isEoc ? 1 : 0);
}

} // namespace Vorsk::Shared
