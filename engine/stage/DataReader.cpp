/*
 * Converts and checks the values that the templates of DataReader pass on, and collects what is
 * wrong with them. A failed conversion notes a mistake under the value's line and gives 0, false
 * or null, or leaves the target alone, so that reading can go on. ComplainAboutUnread belongs
 * after all reading, as it notes the members not yet marked as read, and before Mistakes, which
 * puts the notes into one text.
 */
#include "engine/stage/DataReader.h"

#include "engine/stage/Mistakes.h"
#include "engine/stage/Object.h"

#include <charconv>

namespace Engine
{

void DataReader::Complain(const DataValue& value, const std::string& reason) const
{
    _mistakes.emplace(value.Line, reason);
}

std::string DataReader::Mistakes() const
{
    std::string text;
    for (const auto& [line, reason] : _mistakes)
        AddMistake(text, _fileName + ":" + std::to_string(line) + ": " + reason);
    return text;
}

// An unread member is reported once, without going into what is below it.
void DataReader::ComplainAboutUnread(const DataValue& value) const
{
    if (const auto* members = std::get_if<DataValue::Members>(&value.Value))
    {
        for (const auto& [name, member] : *members)
            if (member.WasRead)
                ComplainAboutUnread(member);
            else
                Complain(member, "\"" + name + "\" is unknown here");
    }
    else if (const auto* list = std::get_if<DataValue::List>(&value.Value))
        for (const DataValue& element : *list)
            ComplainAboutUnread(element);
}

double DataReader::Number(const DataValue& value) const
{
    if (const double* number = value.As<double>())
        return *number;
    Complain(value, "needs a number");
    return 0;
}

// A shorter list is fine and leaves the remaining numbers as they were: [1, 2] read into a Vec3f
// keeps its z.
bool DataReader::Numbers(const DataValue& value, float* numbers, std::size_t count) const
{
    const auto* list = value.As<DataValue::List>();
    if (!list || list->size() > count)
    {
        Complain(value, "needs up to " + std::to_string(count) + " numbers in brackets");
        return false;
    }
    for (std::size_t index = 0; index < list->size(); ++index)
        numbers[index] = static_cast<float>(Number((*list)[index]));
    return true;
}

void DataReader::ReadColor(const DataValue& value, Color& color) const
{
    if (std::holds_alternative<DataValue::List>(value.Value))
    {
        Numbers(value, &color.r, 4);
        return;
    }
    const std::string* text = value.As<std::string>();
    std::uint32_t bits = 0;
    if (text && (text->size() == 7 || text->size() == 9) && text->front() == '#')
    {
        const char* end = text->data() + text->size();
        if (const auto [next, error] = std::from_chars(text->data() + 1, end, bits, 16);
            next == end && error == std::errc())
        {
            // "#FFD020" gives the bits FFD020, which become FFD020FF, with full opacity. The
            // channels are then 255, 208, 32 and 255, or about 1, 0.82, 0.13 and 1.
            if (text->size() == 7)
                bits = bits << 8 | 0xFF;
            const auto channel = [&](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
            color = {channel(24), channel(16), channel(8), channel(0)};
            return;
        }
    }
    Complain(value, "needs a colour such as \"#FFD020\"");
}

void DataReader::Name(std::type_index type, const DataValue& value, const std::string& path) const
{
    if (!path.empty() && !_assets.Named.IsEmpty())
        _assets.Named.Raise(type, path, _fileName + ":" + std::to_string(value.Line));
}

// Only logged, not noted among the mistakes, so a duplicate alone doesn't make ReadRecordFile
// throw.
void DataReader::WarnOfDuplicate(const DataValue& name, const std::string& key) const
{
    Log(LogLevel::Error,
        _fileName + ":" + std::to_string(name.Line) + ": Warning keys has duplicates " + key);
}

Object* DataReader::FindObject(const DataValue& value) const
{
    const std::string* path = value.As<std::string>();
    Object* object = Base;
    std::string_view rest = path ? std::string_view(*path) : std::string_view();
    // A leading slash climbs from Base to the topmost object; the path behind the slash is looked
    // up from there.
    if (rest.starts_with('/'))
    {
        while (object && object->Parent())
            object = object->Parent();
        rest.remove_prefix(1);
    }
    object = path && object ? object->FindPath(rest) : nullptr;
    if (!object)
        Complain(value, path ? "no object at \"" + *path + "\"" : "needs the path of an object");
    return object;
}

} // namespace Engine
