/*
 * Finds an installed typeface for a character through fontconfig, and hands out its file only when
 * that typeface has the character. Construction starts two background tasks: one loads the
 * configuration, the other waits for it and picks a typeface for each script in common use. Find
 * answers from that table once it is ready; otherwise it searches by itself, and then waits for
 * the configuration if that is still loading.
 */
#include "engine/stage/DeviceTypefaces.h"

#include "engine/stage/Owned.h"

#include <atomic>
#include <fontconfig/fontconfig.h>
#include <future>
#include <hb.h>
#include <iterator>
#include <map>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace Engine
{

namespace
{

using Pattern = Owned<FcPattern, FcPatternDestroy>;
using Characters = Owned<FcCharSet, FcCharSetDestroy>;

using Config = Owned<FcConfig, FcConfigDestroy>;

// The best match may still lack the character.
Pattern Search(FcConfig* config, char32_t character, bool inColors)
{
    const Characters wanted(FcCharSetCreate());
    FcCharSetAddChar(wanted.get(), character);
    const Pattern pattern(FcPatternCreate());
    FcPatternAddCharSet(pattern.get(), FC_CHARSET, wanted.get());
    FcPatternAddString(pattern.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("sans"));
    FcPatternAddInteger(pattern.get(), FC_WEIGHT, FC_WEIGHT_BOLD);
    FcPatternAddBool(pattern.get(), FC_COLOR, inColors);
    FcPatternAddBool(pattern.get(), FC_VARIABLE, FcFalse);
    // Both substitutions must come before the match, which expects a pattern that the user's rules
    // and the defaults have completed.
    FcConfigSubstitute(config, pattern.get(), FcMatchPattern);
    FcDefaultSubstitute(pattern.get());
    FcResult result = FcResultMatch;
    return Pattern(FcFontMatch(config, pattern.get(), &result));
}

std::optional<IDeviceTypefaces::File> FileWith(char32_t character, FcPattern* typeface)
{
    // Both pointers reach into the typeface and aren't freed here; the path is copied into the
    // File before the pattern goes.
    FcCharSet* characters = nullptr;
    FcChar8* path = nullptr;
    int index = 0;
    if (!typeface || FcPatternGetCharSet(typeface, FC_CHARSET, 0, &characters) != FcResultMatch ||
        !FcCharSetHasChar(characters, character) ||
        FcPatternGetString(typeface, FC_FILE, 0, &path) != FcResultMatch)
        return {};
    FcPatternGetInteger(typeface, FC_INDEX, 0, &index);
    return IDeviceTypefaces::File{reinterpret_cast<const char*>(path), index};
}

hb_script_t ScriptOf(char32_t character)
{
    return hb_unicode_script(hb_unicode_funcs_get_default(), character);
}

class FontconfigTypefaces final : public IDeviceTypefaces
{
public:
    // Stops the lookup after the script at hand. The members then go in reverse order, so
    // _ofScripts waits for its task while _isEnding and _config, which the task uses, still exist.
    ~FontconfigTypefaces() override { _isEnding = true; }

    std::optional<File> Find(char32_t character, bool inColors) override
    {
        // The table holds shapes only, so pictures skip it. Waiting for zero seconds merely asks
        // whether it is ready. A typeface found for a script may lack a rarer character, which
        // then gets a search of its own.
        if (!inColors && _ofScripts.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            if (const auto known = _ofScripts.get().find(ScriptOf(character));
                known != _ofScripts.get().end())
                if (auto file = FileWith(character, known->second.get()))
                    return file;
        return FileWith(character, Search(_config.get().get(), character, inColors).get());
    }

private:
    using Typefaces = std::map<hb_script_t, Pattern>;

    Typefaces FindForScripts() const
    {
        Typefaces found;
        for (int number = 0; number <= u_getIntPropertyMaxValue(UCHAR_SCRIPT) && !_isEnding; ++number)
        {
            const auto script = UScriptCode(number);
            UChar sample[8];
            UErrorCode error = U_ZERO_ERROR;
            // A length of 1 means that sample[0] is a whole character and no half of a surrogate
            // pair.
            if (uscript_getUsage(script) == USCRIPT_USAGE_RECOMMENDED &&
                uscript_getSampleString(script, sample, std::size(sample), &error) == 1)
                found.try_emplace(ScriptOf(sample[0]), Search(_config.get().get(), sample[0], false));
        }
        return found;
    }

    // Looking through the device's folders takes longer than a frame.
    std::shared_future<Config> _config =
        std::async(std::launch::async, [] { return Config(FcInitLoadConfigAndFonts()); }).share();
    std::atomic<bool> _isEnding = false;
    // A list of players may bring many scripts at once. So those that are in common use are looked up early.
    std::shared_future<Typefaces> _ofScripts =
        std::async(std::launch::async, [this] { return FindForScripts(); }).share();
};

} // namespace

std::unique_ptr<IDeviceTypefaces> MakeDeviceTypefaces()
{
    return std::make_unique<FontconfigTypefaces>();
}

} // namespace Engine
