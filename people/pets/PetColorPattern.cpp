/*
 * Dresses a skeleton by combining skins whose names are built from a colour id and a pattern id.
 * The form with a skeleton chooses the skins and leaves the component unchanged, so it can dress
 * other figures too. The short form stores the ids first and then dresses Figure, and OnStart
 * repeats that with the preset ids.
 */
#include "people/pets/PetColorPattern.h"

#include "core/Debug.h"
#include "engine/base/StackTrace.h"

#include <algorithm>
#include <set>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// Pads ids below 10 to two digits: "Color" with 3 and "_nose" gives "Color/Color_03_nose", with 10
// and no part "Color/Color_10".
std::string SkinName(const std::string& kind, std::int64_t id, const std::string& part = {})
{
    return kind + "/" + kind + "_" + (id < 10 ? "0" : "") + std::to_string(id) + part;
}

// Patterns that bring a nose of their own. A type that is neither cat nor dog has none.
bool HasNose(Online::PetType type, std::int64_t patternId)
{
    static const std::set<std::int64_t> cats{1, 3, 6};
    static const std::set<std::int64_t> dogs{4, 5, 6, 7, 9, 10};
    return type == Online::PetType::Cat ? cats.contains(patternId)
                                        : type == Online::PetType::Dog && dogs.contains(patternId);
}

} // namespace

void PetColorPattern::SetColorAndPattern(std::int64_t colorId, std::int64_t patternId)
{
    ColorId = colorId;
    PatternId = patternId;
    SetColorAndPattern(colorId, patternId, Figure.Get());
}

void PetColorPattern::SetColorAndPattern(std::int64_t colorId, std::int64_t patternId,
                                         Engine::Skeleton* skeleton) const
{
    if (!skeleton || !skeleton->Data)
    {
        Debug::LogError("SKELETON IS NULL!");
        Debug::LogError(Engine::StackTrace());
        return;
    }
    const auto hasSkin = [&skins = skeleton->Data->Skins](const std::string& name)
    { return std::ranges::find(skins, name, &Engine::Skin::Name) != skins.end(); };
    // None yet, or one of a newer version.
    const std::int64_t color = hasSkin(SkinName("Color", colorId)) ? colorId : 1;
    // Without even colour 1 the skeleton keeps what it wears.
    if (!hasSkin(SkinName("Color", color)))
        return;
    // The pattern's nose needs both the list and the skin, otherwise the colour's nose is used. A
    // cat in colour 2 gets "Pattern/Pattern_03_nose" with pattern 3, if the skeleton has it, but
    // "Color/Color_02_nose" with pattern 2.
    const std::string ownNose = SkinName("Pattern", patternId, "_nose");
    const std::string nose =
        HasNose(PetType, patternId) && hasSkin(ownNose) ? ownNose : SkinName("Color", color, "_nose");
    const std::string skins[] = {SkinName("Color", color), SkinName("Pattern", patternId), nose, Cut};
    skeleton->SetSkins(skins);
}

void PetColorPattern::OnStart()
{
    if (UsePreset)
        SetColorAndPattern(ColorId, PatternId);
}

} // namespace Vorsk::Shared
