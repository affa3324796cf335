#pragma once

#include "engine/base/Record.h"
#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Color.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Ref.h"

#include <concepts>
#include <filesystem>
#include <map>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine
{

struct LocalizedString;

// Fills described records and components from data. Fields that the data doesn't name keep their defaults.
//
// Vectors are written [1, 2] and colours "#FFD020", enumerations by name, assets by their path in content/. A
// reference is the path of an object: "Bar/Fill" below the component's own object, "../Title" beside it, "/"
// the root of the template, "" the object itself. A record that has names in content/ is written as its name,
// or as { "Like": "Title", "Size": 50 } with what differs. A map is written { "Bomb": "icons/bomb" }, and
// where a key needs more than a word [{ "Key": { "Type": "Piece", "Color": "Red" }, "Value": "icons/red" }];
// the first entry of a key wins, and others are logged.
//
// A mistake is noted and reading goes on, so that one look at a file finds them all.
class DataReader
{
public:
    DataReader(std::string fileName, Assets& assets)
        : _fileName(std::move(fileName))
        , _assets(assets)
    {
    }

    template <class T>
    void Read(const DataValue& value, T& field) const;

    template <DescribedRecord T>
    void ReadFields(const DataValue& value, T& record) const
    {
        if (!value.As<DataValue::Members>())
            return Complain(value, "needs fields in braces");
        boost::mp11::mp_for_each<FieldsOf<T>>(
            [&](auto field)
            {
                if (const DataValue* member = value.Find(field.name))
                    Read(*member, record.*field.pointer);
            });
    }

    void Complain(const DataValue& value, const std::string& reason) const;
    // Notes everything below the value that nobody has read.
    void ComplainAboutUnread(const DataValue& value) const;
    // One a line, with file and line; empty when all is well.
    std::string Mistakes() const;

    // Where paths of references start.
    Object* Base = nullptr;

private:
    double Number(const DataValue& value) const;
    bool Numbers(const DataValue& value, float* numbers, std::size_t count) const;
    void ReadColor(const DataValue& value, Color& color) const;
    template <class Map>
    void ReadEntry(const DataValue& name, const DataValue& value, Map& map) const;
    void WarnOfDuplicate(const DataValue& name, const std::string& key) const;
    Object* FindObject(const DataValue& value) const;
    void Name(std::type_index type, const DataValue& value, const std::string& path) const;

    std::string _fileName;
    Assets& _assets;
    mutable std::multimap<int, std::string> _mistakes; // by line
};

// Records that have names in content/ say so: static constexpr bool HasNames = true.
template <class T>
concept NamedRecord = DescribedRecord<T> && T::HasNames;

namespace Detail
{

template <class T>
struct AssetOf;

template <class T>
struct AssetOf<Asset<T>>
{
    using Type = T;
};

template <class T>
struct AssetPathOf;

template <class T>
struct AssetPathOf<AssetPath<T>>
{
    using Type = T;
};

template <class T>
struct TargetOf;

template <class T>
struct TargetOf<Ref<T>>
{
    using Type = T;
};

template <class T>
T* FindTarget(Object& object);

} // namespace Detail

template <class T>
void DataReader::Read(const DataValue& value, T& field) const
{
    if constexpr (std::same_as<T, bool>)
    {
        if (const bool* flag = value.As<bool>())
            field = *flag;
        else
            Complain(value, "needs true or false");
    }
    else if constexpr (std::is_arithmetic_v<T>)
        field = static_cast<T>(Number(value));
    else if constexpr (std::same_as<T, std::string>)
    {
        if (const std::string* text = value.As<std::string>())
            field = *text;
        else
            Complain(value, "needs a text");
    }
    else if constexpr (DescribedEnum<T>)
    {
        const std::string* name = value.As<std::string>();
        if (const auto named = name ? EnumFromName<T>(*name) : std::nullopt)
            field = *named;
        else
            Complain(value, "needs one of the names of " + TypeName<T>());
    }
    else if constexpr (std::same_as<T, Vec2f>)
        Numbers(value, &field.x, 2);
    else if constexpr (std::same_as<T, Vec3f>)
        Numbers(value, &field.x, 3);
    else if constexpr (std::same_as<T, Color>)
        ReadColor(value, field);
    else if constexpr (requires { typename Detail::AssetOf<T>::Type; })
    {
        if (const std::string* path = value.As<std::string>())
        {
            try
            {
                field = _assets.Get<typename Detail::AssetOf<T>::Type>(*path);
            }
            catch (const std::exception& error)
            {
                Complain(value, error.what());
                field = _assets.Placeholder<typename Detail::AssetOf<T>::Type>();
            }
        }
        else
            Complain(value, "needs the path of an asset");
    }
    else if constexpr (requires { typename Detail::AssetPathOf<T>::Type; })
    {
        Read(value, field.Path);
        Name(typeid(typename Detail::AssetPathOf<T>::Type), value, field.Path);
    }
    else if constexpr (requires { typename Detail::TargetOf<T>::Type; })
    {
        using Target = typename Detail::TargetOf<T>::Type;
        if (Object* object = FindObject(value))
        {
            if (Target* target = Detail::FindTarget<Target>(*object))
                field = target;
            else
                Complain(value, "names an object without " + TypeName<Target>());
        }
    }
    else if constexpr (MaybeAbsent<T>)
        Read(value, field.emplace());
    else if constexpr (MapLike<T>)
    {
        field = {};
        if (const auto* members = value.As<DataValue::Members>())
            for (const auto& [name, member] : *members)
                ReadEntry(DataValue{name, member.Line}, member, field);
        else if (const auto* entries = value.As<DataValue::List>())
            for (const DataValue& entry : *entries)
            {
                const DataValue* key = entry.Find("Key");
                const DataValue* mapped = entry.Find("Value");
                if (key && mapped)
                    ReadEntry(*key, *mapped, field);
                else
                    Complain(entry, "needs a Key and a Value");
            }
        else
            Complain(value, "needs entries in braces");
    }
    else if constexpr (ListLike<T>)
    {
        const auto* list = value.As<DataValue::List>();
        if (!list)
            return Complain(value, "needs a list in brackets");
        if constexpr (!Detail::FixedArray<T>)
            field.resize(list->size());
        else if (list->size() != field.size())
            return Complain(value, "needs " + std::to_string(field.size()) + " entries");
        for (std::size_t index = 0; index < list->size(); ++index)
            Read((*list)[index], field[index]);
    }
    else
    {
        if constexpr (NamedRecord<T>)
        {
            const bool isName = value.As<std::string>();
            if (const DataValue* name = isName ? &value : value.Find("Like"))
            {
                Asset<T> named;
                Read(*name, named);
                if (named)
                    field = *named;
            }
            if (isName)
                return;
        }
        ReadFields(value, field);
        if constexpr (std::same_as<T, LocalizedString>)
            Name(typeid(T), value, field.Table + "/" + field.Key);
    }
}

template <class Map>
void DataReader::ReadEntry(const DataValue& name, const DataValue& value, Map& map) const
{
    typename Map::key_type key{};
    Read(name, key);
    const bool isNew = map.find(key) == map.end();
    typename Map::mapped_type mapped{};
    Read(value, mapped);
    if (isNew)
        map.insert_or_assign(key, std::move(mapped));
    else if constexpr (requires { key.ToString(); })
        WarnOfDuplicate(name, key.ToString());
    else if (const std::string* word = name.As<std::string>())
        WarnOfDuplicate(name, *word);
    else
        WarnOfDuplicate(name, TypeName<typename Map::key_type>());
}

// A whole file of content/ as one record. Raises a ContentError with all that is wrong in it.
template <DescribedRecord T>
T ReadRecordFile(const std::filesystem::path& content, const std::string& fileName, Assets& assets)
{
    const DataValue file = ReadDataFile(content / fileName);
    const DataReader reader(fileName, assets);
    T record;
    reader.ReadFields(file, record);
    reader.ComplainAboutUnread(file);
    if (const std::string mistakes = reader.Mistakes(); !mistakes.empty())
        throw ContentError(mistakes);
    return record;
}

} // namespace Engine
