#include "people/avatars/AvatarLook.h"

#include "engine/base/ParseNumber.h"
#include "engine/stage/motion/SkeletonData.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

namespace Vorsk::Shared
{

namespace
{

// "Hair/Hair_07"
std::string Numbered(const std::string& name, int number)
{
    const std::string digits = std::to_string(std::abs(number));
    return name + (number < 0 ? "-" : "") + (digits.size() < 2 ? "0" : "") + digits;
}

// Glasses may say more after their number: "Glasses/Glasses_3_Round".
std::string FindGlasses(int number, const Engine::SkeletonData& figure)
{
    constexpr std::string_view start = "Glasses/Glasses_";
    for (const Engine::Skin& skin : figure.Skins)
        if (const std::string_view name = skin.Name; name.starts_with(start))
        {
            const std::string_view rest = name.substr(start.size());
            if (Engine::ParseNumber<int>(rest.substr(0, rest.find('_'))) == number)
                return skin.Name;
        }
    return {};
}

// Players of a newer version may wear their hair in a way that this one doesn't know.
std::string HairOf(int number, const Engine::SkeletonData& figure)
{
    const std::string hair = Numbered("Hair/Hair_", number);
    const bool isKnown = std::ranges::find(figure.Skins, hair, &Engine::Skin::Name) != figure.Skins.end();
    return isKnown || number <= 0 ? hair : Numbered("Hair/Hair_", AvatarLook().Hair);
}

std::string HairOrCrown(const AvatarLook& look, const Engine::SkeletonData& figure)
{
    const int crown = look.HeadGear;
    if (crown == -1)
        return HairOf(look.Hair, figure);
    if (crown < 0 || crown > 29)
        return {};
    return crown >= 1 && crown <= 10 ? "Crown/Crown_01-10" : Numbered("Crown/Crown_", crown);
}

} // namespace

std::vector<std::string> SkinsOf(const AvatarLook& look, const Engine::SkeletonData& figure)
{
    std::string beard = Numbered("Beard/Beard_", look.FacialHair);
    if (look.FacialHair == 1 || look.FacialHair == 3) // follows the jaw
        beard += "_Head_" + std::to_string(look.Head);
    return {Numbered("Skin_color/Head_", look.Head),
            Numbered("Iris/Iris_Col_", look.Iris),
            HairOrCrown(look, figure),
            Numbered("Eyelash/Eyelash_", look.Eyelash),
            Numbered("Eyebrow/Eyebrow_", look.Eyebrow),
            FindGlasses(look.Glasses, figure),
            std::move(beard),
            "Shared/Shared"};
}

} // namespace Vorsk::Shared
