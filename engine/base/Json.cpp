/*
 * Writes numbers, texts, dates and kept JSON values at the end of a growing string, and reads
 * dates, kept values and the fields of records from parsed nodes. The templates of the header come
 * here for texts, numbers and fields. Texts pass through WriteText, which copies plain runs whole
 * and looks at the rest character by character. A kept value is written out anew from its node, so
 * that it no longer needs the document.
 */
#include "engine/base/Json.h"

#include <boost/locale/utf.hpp>

#include <algorithm>
#include <charconv>

namespace Engine
{

namespace
{

template <class Number>
void AppendDigits(std::string& json, Number value)
{
    // Enough for the 20 characters of a 64-bit integer and for the shortest exact form of a
    // double, at most 24, so the error needs no test.
    char digits[32];
    const auto [end, error] = std::to_chars(std::begin(digits), std::end(digits), value);
    json.append(digits, end);
}

template <class Number>
void AppendFloat(std::string& json, Number value)
{
    // JSON has no numbers for these, so they go out as texts, which JsonNode::ToFloat takes back.
    if (const std::string_view name = SpecialNumberName(value); !name.empty())
        Detail::WriteText(json, name);
    else
        AppendDigits(json, value);
}

// Length of the well-formed UTF-8 character at the front of the text, 0 when there is none.
std::size_t CharacterLength(std::string_view text)
{
    // decode moves the position past what it has read, so its distance from the start is the
    // length.
    const char* position = text.data();
    const auto character = boost::locale::utf::utf_traits<char>::decode(position, text.data() + text.size());
    const bool isText =
        character != boost::locale::utf::illegal && character != boost::locale::utf::incomplete;
    return isText ? position - text.data() : 0;
}

// Printable ASCII, which is nearly everything that we write.
bool IsPlain(char character)
{
    return character >= ' ' && character <= '~' && character != '"' && character != '\\';
}

void AppendEscaped(std::string& json, char character)
{
    // Pairs of a character and what follows the backslash for it. The step of 2 keeps the second
    // ones from being compared.
    static constexpr std::string_view shortForms = "\"\"\\\\\bb\ff\nn\rr\tt";
    for (std::size_t index = 0; index < shortForms.size(); index += 2)
        if (shortForms[index] == character)
        {
            json += '\\';
            json += shortForms[index + 1];
            return;
        }
    static constexpr char hex[] = "0123456789abcdef";
    json += "\\u00";
    json += hex[character >> 4];
    json += hex[character & 15];
}

void AppendValue(std::string& json, const JsonNode& node)
{
    const char* separator = "";
    switch (node.Kind())
    {
    case JsonKind::Null:
        json += "null";
        break;
    case JsonKind::Bool:
        WriteJson(json, node.Bool());
        break;
    case JsonKind::Number:
        // The digits go over as they came, so 1.10 stays 1.10 and no precision is lost.
        json += node.Number();
        break;
    case JsonKind::Text:
        Detail::WriteText(json, node.Text());
        break;
    case JsonKind::Array:
        json += '[';
        for (const JsonNode element : node.Elements())
        {
            // The first turn gets the empty text, the later ones the comma.
            json += std::exchange(separator, ",");
            AppendValue(json, element);
        }
        json += ']';
        break;
    case JsonKind::Object:
        json += '{';
        for (const JsonNode member : node.Members())
        {
            json += std::exchange(separator, ",");
            Detail::WriteText(json, member.Name());
            json += ':';
            AppendValue(json, member);
        }
        json += '}';
        break;
    }
}

bool EqualIgnoringCase(std::string_view left, std::string_view right)
{
    const auto lower = [](char letter)
    { return letter >= 'A' && letter <= 'Z' ? char(letter + 'a' - 'A') : letter; };
    return std::ranges::equal(left, right, {}, lower, lower);
}

} // namespace

void WriteJson(std::string& json, const JsonValue& value)
{
    // Already JSON, from ToJson, from AppendValue or the initial null, so it gets neither quotes
    // nor escapes.
    json += value._json;
}

void ReadJson(JsonNode node, JsonValue& value)
{
    value._json.clear();
    AppendValue(value._json, node);
}

void WriteJson(std::string& json, const DateTime& value)
{
    json += '"';
    json += value.ToString();
    json += '"';
}

void ReadJson(JsonNode node, DateTime& value)
{
    const std::optional<DateTime> parsed = DateTime::Parse(node.Text());
    if (!parsed)
        node.Fail("no date and time");
    // Fail throws, so there is a value by now. After a failure the old one stays.
    value = *parsed;
}

namespace Detail
{

// Bytes that are no text are replaced, since nobody could read the result otherwise.
void WriteText(std::string& json, std::string_view text)
{
    json += '"';
    while (!text.empty())
    {
        const auto special = std::ranges::find_if_not(text, IsPlain);
        json.append(text.begin(), special);
        text.remove_prefix(special - text.begin());
        if (text.empty())
            break;

        const std::size_t length = CharacterLength(text);
        if (length == 0)
            json += "\uFFFD";
        else if (length == 1)
            AppendEscaped(json, text.front());
        else
            json += text.substr(0, length);
        // A byte that is no text is passed alone, so that the loop moves on and a quote right
        // behind it is still escaped.
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    json += '"';
}

void WriteNumber(std::string& json, std::int64_t value)
{
    AppendDigits(json, value);
}

void WriteNumber(std::string& json, std::uint64_t value)
{
    AppendDigits(json, value);
}

void WriteNumber(std::string& json, float value)
{
    AppendFloat(json, value);
}

void WriteNumber(std::string& json, double value)
{
    AppendFloat(json, value);
}

void ReadFields(JsonNode node, std::span<const JsonField> fields, void* record)
{
    // Members mostly come in the order of the fields, so the search begins behind the last one found.
    auto expected = fields.begin();
    for (const JsonNode member : node.Members())
    {
        const std::string_view name = member.Name();
        // An exact name wins over one that differs in case, wherever its field stands. With fields
        // a, b, c and members a, c, the guess after a is b, so c takes the full search.
        auto field = expected != fields.end() && expected->Name == name
                         ? expected
                         : std::ranges::find(fields, name, &JsonField::Name);
        if (field == fields.end() && !node.Options().ExactNames)
            field = std::ranges::find_if(fields, [&](const JsonField& other)
                                         { return EqualIgnoringCase(other.Name, name); });
        if (field == fields.end())
            continue;
        field->Read(member, record);
        // This may be the end, which the next turn tests before it looks at a name. A member that
        // comes twice is read twice, the later over the earlier.
        expected = field + 1;
    }
}

} // namespace Detail

} // namespace Engine
