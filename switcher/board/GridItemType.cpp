#include "switcher/board/GridItemType.h"

#include "engine/base/Record.h"

namespace Vorsk::Switcher
{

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
    const auto kind = [](GridItemType type)
    { return type == GridItemType::LineblastVertical ? 3 : GetIndexOfPowerUp(type); };
    if (!HasItemAttribute(first, GridItemType::PowerUp) || !HasItemAttribute(second, GridItemType::PowerUp))
        return PowerUpComboType::None;
    const int a = kind(first);
    const int b = kind(second);
    return a >= 0 && a < 4 && b >= 0 && b < 4 ? combos[a][b] : PowerUpComboType::None;
}

} // namespace Vorsk::Switcher
