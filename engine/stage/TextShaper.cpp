/*
 * Turns UTF-8 text into runs of shapes, each with one typeface, script and direction, and marks
 * where lines and letters may begin. Shape passes one ShapedText through the steps, and each
 * builds on what the earlier ones wrote into it. ICU finds the breaks, FriBidi the directions and
 * HarfBuzz the shapes. The game's typefaces come before the device's, except for little pictures,
 * and answers of the device are remembered. The tools and these memories are shared between calls,
 * so one shaper must not work on two texts at once.
 */
#include "engine/stage/TextShaper.h"

#include "engine/base/Guard.h"
#include "engine/stage/Owned.h"

#include <boost/locale/utf.hpp>

#include <algorithm>
#include <fribidi.h>
#include <hb.h>
#include <stdexcept>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

namespace Engine
{

namespace
{

using Character = ShapedText::Character;

// Divides the measures of HarfBuzz, so that 32 * LetterPixels becomes 0.5.
constexpr float shaperUnits = LetterPixels * 64; // of a text's size

// Those that turn the text around them; a player's name must not. Sentences need the other two, between which
// a name finds its own direction.
bool ChangesDirection(char32_t code)
{
    // The range has the embeddings, the overrides and the mark that ends them; the other two are
    // the isolates with a fixed direction. U+2068 and U+2069 pass.
    return (code >= U'\u202A' && code <= U'\u202E') || code == U'\u2066' || code == U'\u2067';
}

bool IsIgnorable(char32_t code)
{
    return u_hasBinaryProperty(UChar32(code), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool IsAccent(char32_t code)
{
    // Marks that take room of their own, the spacing ones, do not count.
    return (U_GET_GC_MASK(UChar32(code)) & (U_GC_MN_MASK | U_GC_ME_MASK)) != 0;
}

// No language needs more on one letter. A player's name with a tower of them would reach into others.
constexpr int mostAccents = 4;

std::vector<Character> Decode(std::string_view text)
{
    using Utf8 = boost::locale::utf::utf_traits<char>;
    std::vector<Character> characters;
    // Enough for any text, as each character takes at least one byte.
    characters.reserve(text.size());
    int accents = 0; // since the last letter
    for (auto next = text.begin(); next != text.end();)
    {
        // Taken before decoding moves on. Some characters are dropped below, so this offset, and
        // not the index in the vector, ties a character to the text.
        const auto byte = std::size_t(next - text.begin());
        char32_t code = Utf8::decode(next, text.end());
        // Broken bytes decode to an invalid code and are shown as the replacement character.
        // Decoding moves on by at least one byte even then, so the loop ends.
        if (!boost::locale::utf::is_valid_codepoint(code))
            code = U'\uFFFD';
        if (code == U'\t' || code == U'\u3164') // no typeface has a tab, few have the letter that is a blank
            code = U' ';
        // Ignorable characters leave the count as it is, or a joiner between accents would allow
        // four more. Of six accents on one letter the first four stay.
        if (IsAccent(code))
            ++accents;
        else if (!IsIgnorable(code))
            accents = 0;
        if (accents <= mostAccents && !ChangesDirection(code) && code != U'\r')
            characters.push_back({.Code = code,
                                  .Byte = byte,
                                  .IsSpace = code == U'\n' || u_isUWhiteSpace(UChar32(code)) != 0});
    }
    return characters;
}

// Wants to be shown as a little picture, by itself or by what follows.
bool IsPicture(std::span<const Character> letter)
{
    // Follows characters that are plain by default, such as the heart U+2764, to ask for their
    // picture.
    constexpr char32_t asPicture = U'\uFE0F';
    return u_hasBinaryProperty(UChar32(letter[0].Code), UCHAR_EMOJI_PRESENTATION) ||
           std::ranges::find(letter, asPicture, &Character::Code) != letter.end();
}

bool Has(const Typeface& typeface, const Character& character)
{
    // Ignorable characters count as present, or a joiner that the typeface lacks would send the
    // whole word elsewhere.
    return typeface.Find(character.Code) != 0 || IsIgnorable(character.Code);
}

bool HasAll(const Typeface& typeface, std::span<const Character> letter)
{
    // HarfBuzz joins a letter and its accent if the typeface has the two as one: for "e" and
    // U+0301 it is enough to have U+00E9.
    hb_codepoint_t whole = 0;
    if (letter.size() == 2 &&
        hb_unicode_compose(hb_unicode_funcs_get_default(), letter[0].Code, letter[1].Code, &whole) != 0 &&
        typeface.Find(whole) != 0)
        return true;
    return std::ranges::all_of(letter, [&](const Character& character) { return Has(typeface, character); });
}

// With its accents.
std::span<const Character> LetterAt(std::span<const Character> characters, std::size_t first)
{
    // Takes the first character whatever its flag says, so the result is not empty and loops over
    // letters move on.
    std::size_t end = first + 1;
    while (end < characters.size() && !characters[end].BeginsLetter)
        ++end;
    return characters.subspan(first, end - first);
}

bool HasWord(const Typeface& typeface, std::span<const Character> word)
{
    for (std::size_t first = 0; first < word.size();)
    {
        const auto letter = LetterAt(word, first);
        if (!HasAll(typeface, letter))
            return false;
        first += letter.size();
    }
    return true;
}

} // namespace

struct TextShaper::Tools
{
    Owned<hb_buffer_t, hb_buffer_destroy> Buffer{hb_buffer_create()};
    Owned<UBreakIterator, ubrk_close> Lines = Open(UBRK_LINE);
    Owned<UBreakIterator, ubrk_close> Letters = Open(UBRK_CHARACTER);

    // Throws when ICU fails, so a TextShaper that was made has both iterators.
    static Owned<UBreakIterator, ubrk_close> Open(UBreakIteratorType type)
    {
        UErrorCode error = U_ZERO_ERROR;
        Owned<UBreakIterator, ubrk_close> breaks(ubrk_open(type, "", nullptr, 0, &error));
        if (U_FAILURE(error))
            throw std::runtime_error(std::string("Texts cannot be broken into lines: ") + u_errorName(error));
        return breaks;
    }
};

TextShaper::TextShaper(std::vector<std::filesystem::path> typefaces, std::shared_ptr<IDeviceTypefaces> device)
    : _device(std::move(device))
    , _tools(std::make_unique<Tools>())
{
    // Their order is their rank, as searches take the first that fits. The first one is also the
    // last resort of FindTypeface and the main typeface, so the list must not be empty.
    for (const std::filesystem::path& file : typefaces)
        _own.push_back(std::make_unique<Typeface>(file));
}

TextShaper::~TextShaper() = default;

// The runs point to typefaces that the shaper owns, so the result must not be used after the
// shaper is gone.
ShapedText TextShaper::Shape(std::string_view text)
{
    ShapedText shaped;
    shaped.Characters = Decode(text);
    shaped.Size = text.size();
    // A text may also be empty because Decode dropped all it had. FindBreaks needs a first
    // character.
    if (shaped.Characters.empty())
        return shaped;
    // FindRuns reads the letters that FindBreaks marks and the levels from FindDirections, so it
    // must come after both.
    FindBreaks(text, shaped);
    FindDirections(shaped);
    FindRuns(shaped);
    for (ShapedText::Run& run : shaped.Runs)
        FindShapes(shaped, run);
    return shaped;
}

void TextShaper::FindBreaks(std::string_view text, ShapedText& shaped)
{
    const auto find = [&](UBreakIterator& breaks, bool Character::*flag)
    {
        UErrorCode error = U_ZERO_ERROR;
        // The iterator reads the bytes of the text in place, so its breaks are byte offsets that
        // compare with Character::Byte. It still refers to them after the call, so each use must
        // set a new text first.
        const Owned<UText, utext_close> opened(
            utext_openUTF8(nullptr, text.data(), std::int64_t(text.size()), &error));
        ubrk_setUText(&breaks, opened.get(), &error);
        std::int32_t next = 0;
        // Characters and breaks both go upwards, so one walk matches them. In "ab cd" lines may
        // break at 0, 3 and 5: the "a" at byte 0 and the "c" at byte 3 get the flag.
        for (Character& character : shaped.Characters)
        {
            while (next != UBRK_DONE && std::size_t(next) < character.Byte)
                next = ubrk_next(&breaks);
            character.*flag = next != UBRK_DONE && std::size_t(next) == character.Byte;
        }
    };
    find(*_tools->Lines, &Character::MayBeginLine);
    find(*_tools->Letters, &Character::BeginsLetter);
    // Characters dropped from the front may have taken the start of the first letter with them.
    shaped.Characters[0].BeginsLetter = true;
}

// Each line of the text finds its own direction.
void TextShaper::FindDirections(ShapedText& shaped)
{
    std::vector<FriBidiChar> codes;
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiBracketType> brackets;
    std::vector<FriBidiLevel> levels;
    for (auto first = shaped.Characters.begin(); first != shaped.Characters.end();)
    {
        const auto end = std::find_if(first, shaped.Characters.end(),
                                      [](const Character& character) { return character.Code == U'\n'; });
        const auto count = std::size_t(end - first);
        codes.resize(count);
        std::transform(first, end, codes.begin(), [](const Character& character) { return character.Code; });
        types.resize(count);
        fribidi_get_bidi_types(codes.data(), int(count), types.data());
        // Other lines keep level 0 from left to right, which is the default, and need no further
        // work.
        if (std::ranges::any_of(types, [](FriBidiCharType type) { return FRIBIDI_IS_RTL(type); }))
        {
            brackets.resize(count);
            levels.resize(count);
            fribidi_get_bracket_types(codes.data(), int(count), types.data(), brackets.data());
            // Lets the first letter with a clear direction decide for the line. The call writes
            // its answer back here, for LineLevel.
            FriBidiParType direction = FRIBIDI_PAR_ON;
            // Returns 0 on failure; the line then stays at level 0 and is written from left to
            // right.
            if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), int(count), &direction,
                                                    levels.data()) != 0)
                for (std::size_t index = 0; index < count; ++index)
                {
                    first[std::ptrdiff_t(index)].Level = std::uint8_t(levels[index]);
                    first[std::ptrdiff_t(index)].LineLevel = FRIBIDI_IS_RTL(direction) ? 1 : 0;
                }
        }
        // Steps over the line break, which keeps level 0, but not past the end of the text.
        first = end == shaped.Characters.end() ? end : end + 1;
    }
}

void TextShaper::FindRuns(ShapedText& shaped)
{
    const std::span<const Character> characters = shaped.Characters;
    // The word at hand is looked up once. Its typeface is null when none of the game's has all of
    // it; then each letter finds its own.
    std::size_t endOfWord = 0;
    const Typeface* ofWord = nullptr;
    for (std::size_t first = 0, end = 0; first < characters.size(); first = end)
    {
        if (first >= endOfWord)
        {
            // The search for a space starts at the second character, so a word has at least one,
            // and a space belongs to the word after it: "to be" gives "to" and " be".
            const auto rest = characters.subspan(first);
            const auto isSpace = [](const Character& character) { return character.IsSpace; };
            const auto length = std::ranges::find_if(rest.subspan(1), isSpace) - rest.begin();
            endOfWord = first + std::size_t(length);
            ofWord = FindOwnTypeface(rest.first(std::size_t(length)));
        }
        const auto letter = LetterAt(characters, first);
        end = first + letter.size();
        // A line break gets no run. The next letter then does not touch the end of the last run,
        // so it begins a new one.
        if (characters[first].Code == U'\n')
            continue;
        // Pictures are looked up by themselves even if the word's typeface has them, so that one
        // in colours can win.
        const Typeface& face = ofWord && !IsPicture(letter) ? *ofWord : FindTypeface(letter);
        const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), characters[first].Code);
        const bool hasScript = script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED;

        ShapedText::Run* last = shaped.Runs.empty() ? nullptr : &shaped.Runs.back();
        // A run goes on while typeface, level and script agree. Digits, signs and spaces have no
        // script of their own and fit any: in "(a" the bracket begins a run without a script,
        // which becomes Latin with the "a".
        if (last && last->End == first && last->Face == &face &&
            characters[last->First].Level == characters[first].Level &&
            (!hasScript || last->Script == HB_SCRIPT_COMMON || last->Script == std::uint32_t(script)))
        {
            last->End = end;
            if (hasScript)
                last->Script = script;
        }
        else
            shaped.Runs.push_back({.First = first,
                                   .End = end,
                                   .Face = &face,
                                   .Script = std::uint32_t(hasScript ? script : HB_SCRIPT_COMMON)});
    }
}

// A typeface may have single letters of a script, but a word looks like one only in one typeface.
const Typeface* TextShaper::FindOwnTypeface(std::span<const Character> word) const
{
    const auto hasWord = [&](const std::unique_ptr<Typeface>& typeface) { return HasWord(*typeface, word); };
    const auto found = std::ranges::find_if(_own, hasWord);
    return found == _own.end() ? nullptr : found->get();
}

// Tries in turn the device's coloured typefaces for a picture, a typeface of the game with the
// whole letter, and one of the device with what is missing. What remains is the game's typeface
// that has the letter without its accents, or the first one.
const Typeface& TextShaper::FindTypeface(std::span<const Character> letter)
{
    if (IsPicture(letter))
        if (const Typeface* found = FindOnDevice(letter[0].Code, true))
            return *found;
    if (const Typeface* own = FindOwnTypeface(letter))
        return *own;
    // Somebody else may have a rare accent. Otherwise the letter does without it.
    const Typeface* plain = FindOwnTypeface(letter.first(1));
    // Finds something whenever there is a plain typeface: had it every character, the search for
    // the whole letter would have returned it above.
    const auto missing = plain ? std::ranges::find_if_not(letter, [&](const Character& character)
                                                          { return Has(*plain, character); })
                               : letter.begin();
    const Typeface* found = FindOnDevice(missing->Code, false);
    // With a plain typeface at hand, a borrowed one must have the whole letter to be worth the
    // change of look. Without one, having the first character is enough.
    if (found && (!plain || HasAll(*found, letter)))
        return *found;
    return plain ? *plain : *_own[0];
}

const Typeface* TextShaper::FindOnDevice(char32_t character, bool inColors)
{
    // The new entry begins as null, so a search without success is remembered too and not
    // repeated.
    const auto [known, isNew] = _found.try_emplace({character, inColors});
    if (!isNew || !_device)
        return known->second;
    // What has served others of its script looks like them, and costs no search.
    for (const auto& [file, typeface] : _borrowed)
        if (typeface && typeface->HasColors() == inColors && typeface->Find(character) != 0)
            return known->second = typeface.get();
    const auto file = _device->Find(character, inColors);
    if (!file)
        return nullptr;
    // The entry exists before the file is opened. If that fails it stays null and the file is not
    // tried again, which is why the loop above checks for null.
    const auto [borrowed, isFirst] = _borrowed.try_emplace({file->Path, file->Index});
    if (isFirst)
        Guard([&, &typeface = borrowed->second]
              { typeface = std::make_unique<Typeface>(file->Path, file->Index); });
    return known->second = borrowed->second.get();
}

void TextShaper::FindShapes(ShapedText& text, ShapedText::Run& run)
{
    hb_buffer_t* buffer = _tools->Buffer.get();
    hb_buffer_clear_contents(buffer);
    // The index goes along as the cluster, by which each shape finds its character again below.
    for (std::size_t index = run.First; index < run.End; ++index)
        hb_buffer_add(buffer, text.Characters[index].Code, unsigned(index));
    // Adding characters one by one does not set this, and hb_shape needs it.
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    // The first character speaks for the run, since FindRuns joins letters of one level. HarfBuzz
    // returns the shapes from left to right in both directions, as Run::Shapes wants them.
    hb_buffer_set_direction(buffer,
                            text.Characters[run.First].Level % 2 != 0 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, hb_script_t(run.Script));
    hb_shape(run.Face->Shaper(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* letters = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned index = 0; index < count; ++index)
    {
        Character& character = text.Characters[letters[index].cluster];
        // A letter is one box at most, and none for an accent that nobody has.
        const bool isBox = letters[index].codepoint == 0;
        // An accent shares the cluster of its letter. If the typeface has the letter itself, the
        // box must stand for the accent and is dropped, even where it comes before the letter's
        // own shape.
        if (isBox && (character.BeginsShape || run.Face->Find(character.Code) != 0))
            continue;
        const auto measure = [](hb_position_t value) { return float(value) / shaperUnits; };
        // Text::OnDraw swells letters by half of Boldness on each side, so they need that much
        // more room. Accents without an advance stay at 0, or they would push the next letter
        // away.
        const bool isBolder = places[index].x_advance > 0 && !character.IsSpace && !run.Face->HasColors();
        const float advance = measure(places[index].x_advance) + (isBolder ? Boldness : 0);
        run.Shapes.push_back({letters[index].codepoint,
                              letters[index].cluster,
                              {measure(places[index].x_offset), measure(places[index].y_offset)},
                              advance});
        // Adds up, as one cluster may give several shapes. Characters that were merged into it
        // keep 0, so the advances of a run's characters and of its shapes have the same sum.
        character.Advance += advance;
        character.BeginsShape = true;
    }
}

} // namespace Engine
