/*
 * Turns item kinds and colours into drawing colours, text and the combination that two power-ups
 * make. A colour without a drawing colour is an error, while a pair that doesn't combine just
 * gives None.
 */
#include "switcher/board/GridItemType.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

namespace Vorsk::Switcher
{

std::array<float, 4> ToRgbaColor(GridColor color)
{
    switch (color)
    {
    case GridColor::Red:
        return {1, 0, 0, 1};
    case GridColor::Blue:
        return {0, 0, 1, 1};
    case GridColor::Green:
        return {0, 1, 0, 1};
    case GridColor::Yellow:
        return {1, 0.92156863f, 0.015686275f, 1};
    case GridColor::Pink:
        return {1, 0, 1, 1};
    // None and AllColors end here too, since they don't name one single colour.
    default:
        throw Engine::ArgumentOutOfRangeError("color", "No piece has this colour.");
    }
}

std::string GridItemTypeColor::ToString() const
{
    return std::string(Engine::EnumName(Type)) + "-" + std::string(Engine::EnumName(Color));
}

PowerUpComboType GetPowerUpCombo(GridItemType first, GridItemType second)
{
    // Line blasts of either direction count as one kind: colour bomb, bomb, missile, line blast.
    static constexpr PowerUpComboType combos[4][4] = {
        {PowerUpComboType::ColorbombColorbomb, PowerUpComboType::ColorbombBomb,
         PowerUpComboType::ColorbombMissile, PowerUpComboType::ColorbombLineblast},
        {PowerUpComboType::ColorbombBomb, PowerUpComboType::BombBomb, PowerUpComboType::BombMissile,
         PowerUpComboType::LineblastBomb},
        {PowerUpComboType::ColorbombMissile, PowerUpComboType::BombMissile, PowerUpComboType::MissileMissile,
         PowerUpComboType::LineblastMissile},
        {PowerUpComboType::ColorbombLineblast, PowerUpComboType::LineblastBomb,
         PowerUpComboType::LineblastMissile, PowerUpComboType::LineblastLineblast}};
    // A vertical line blast has index 4, outside the table, so it takes the horizontal one's 3. A
    // bomb with either line blast reads combos[1][3], LineblastBomb.
    const auto kind = [](GridItemType type)
    { return type == GridItemType::LineblastVertical ? 3 : GetIndexOfPowerUp(type); };
    if (!HasItemAttribute(first, GridItemType::PowerUp) || !HasItemAttribute(second, GridItemType::PowerUp))
        return PowerUpComboType::None;
    const int a = kind(first);
    const int b = kind(second);
    // The bare PowerUp attribute passes the test above, but its kind number 0 gives index -1,
    // which this range test keeps out of the table.
    return a >= 0 && a < 4 && b >= 0 && b < 4 ? combos[a][b] : PowerUpComboType::None;
}

} // namespace Vorsk::Switcher
