#include "engine/stage/DeviceTypefaces.h"

#include "engine/stage/Owned.h"

#include <fontconfig/fontconfig.h>
#include <future>

namespace Engine
{

namespace
{

using Pattern = Owned<FcPattern, FcPatternDestroy>;
using Characters = Owned<FcCharSet, FcCharSetDestroy>;

class FontconfigTypefaces final : public IDeviceTypefaces
{
public:
    std::optional<File> Find(char32_t character, bool inColors) override
    {
        FcConfig* config = _config.get().get();
        const Characters wanted(FcCharSetCreate());
        FcCharSetAddChar(wanted.get(), character);
        const Pattern pattern(FcPatternCreate());
        FcPatternAddCharSet(pattern.get(), FC_CHARSET, wanted.get());
        FcPatternAddString(pattern.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("sans"));
        FcPatternAddInteger(pattern.get(), FC_WEIGHT, FC_WEIGHT_BOLD);
        FcPatternAddBool(pattern.get(), FC_COLOR, inColors);
        FcPatternAddBool(pattern.get(), FC_VARIABLE, FcFalse);
        FcConfigSubstitute(config, pattern.get(), FcMatchPattern);
        FcDefaultSubstitute(pattern.get());

        FcResult result = FcResultMatch;
        const Pattern found(FcFontMatch(config, pattern.get(), &result));
        FcCharSet* characters = nullptr;
        FcChar8* path = nullptr;
        int index = 0;
        // The best match may still lack the character.
        if (!found || FcPatternGetCharSet(found.get(), FC_CHARSET, 0, &characters) != FcResultMatch ||
            !FcCharSetHasChar(characters, character) ||
            FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch)
            return {};
        FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
        return File{reinterpret_cast<const char*>(path), index};
    }

private:
    using Config = Owned<FcConfig, FcConfigDestroy>;

    // Looking through the device's folders takes longer than a frame.
    std::shared_future<Config> _config =
        std::async(std::launch::async, [] { return Config(FcInitLoadConfigAndFonts()); }).share();
};

} // namespace

std::unique_ptr<IDeviceTypefaces> MakeDeviceTypefaces()
{
    return std::make_unique<FontconfigTypefaces>();
}

} // namespace Engine
