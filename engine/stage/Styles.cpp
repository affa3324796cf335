/*
 * Loads text styles and colorings by name, each kind from one JSON file that holds many. AddStyles
 * registers a loader for each kind; both read through NamedValues, which parses its file at the
 * first request and keeps it. TextStyles also guards against styles that lead back to themselves,
 * while Colorings paints its gradients into rows of one shared texture.
 */
#include "engine/stage/Coloring.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Font.h"
#include "engine/stage/Gradient.h"
#include "engine/stage/Texture.h"

#include <optional>
#include <set>
#include <utility>

namespace Engine
{

namespace
{

// A file with many assets, each under its name.
class NamedValues
{
public:
    NamedValues(std::filesystem::path content, std::string fileName, Assets& assets)
        : _content(std::move(content))
        , _fileName(std::move(fileName))
        , _assets(assets)
    {
    }

    // Raises a ContentError with all that is wrong in it.
    template <class T>
    T Read(const std::string& name)
    {
        // If reading the file fails, this stays empty and the next request tries again. Once
        // filled it isn't replaced, so the value found below stays valid even if reading it loads
        // another name from the same file.
        if (!_values)
            _values = ReadDataFile(_content / _fileName);
        const DataValue* value = _values->Find(name);
        if (!value)
            throw ContentError(_fileName + " has no \"" + name + "\"");
        const DataReader reader(_fileName, _assets);
        T read{};
        reader.Read(*value, read);
        // Unread entries join the other mistakes, so one error reports them together.
        reader.ComplainAboutUnread(*value);
        if (const std::string mistakes = reader.Mistakes(); !mistakes.empty())
            throw ContentError(mistakes);
        return read;
    }

private:
    std::filesystem::path _content;
    std::string _fileName;
    Assets& _assets;
    std::optional<DataValue> _values;
};

class TextStyles
{
public:
    TextStyles(const std::filesystem::path& content, Assets& assets)
        : _values(content, "styles/Texts.json", assets)
    {
    }

    Asset<TextStyle> Load(const std::string& name)
    {
        // Holds the names being read right now. If A is like B and B is like A, loading A opens A,
        // then B, and the second request for A is refused here.
        if (!_open.insert(name).second)
            throw ContentError("the text style \"" + name + "\" is like itself");
        struct Close
        {
            std::set<std::string>& Open;
            const std::string& Name;
            // Runs on errors too, so a style that failed can be asked for again. A refused request
            // never gets this far and leaves the outer one's entry alone.
            ~Close() { Open.erase(Name); }
        } close{_open, name};
        return std::make_shared<TextStyle>(_values.Read<TextStyle>(name));
    }

private:
    NamedValues _values;
    std::set<std::string> _open;
};

class Colorings
{
public:
    Colorings(const std::filesystem::path& content, Assets& assets)
        : _values(content, "styles/Colorings.json", assets)
    {
    }

    Asset<Coloring> Load(const std::string& name)
    {
        // Read before a row is taken, so an entry with mistakes uses up none.
        const auto colors = _values.Read<Gradient>(name);
        // Rows go by order of first loading: the first name gets 0, the next 1. A name that is
        // loaded again keeps its row and isn't painted again.
        const auto [row, isNew] = _rows.try_emplace(name, int(_rows.size()));
        if (row->second == MaximalCount)
            throw ContentError("there are too many colorings");
        if (isNew)
            colors.Paint(_texture->ChangeRows(row->second, 1));
        return std::make_shared<Coloring>(Coloring{_texture, row->second});
    }

private:
    static constexpr int Steps = 256;
    static constexpr int MaximalCount = 64;

    NamedValues _values;
    std::map<std::string, int> _rows;
    // Nearest, because neighbouring rows belong to different colorings and blending would mix
    // them.
    std::shared_ptr<Texture> _texture = std::make_shared<Texture>(Steps, MaximalCount, Filter::Nearest);
};

} // namespace

void AddStyles(Assets& assets, const std::filesystem::path& content)
{
    // The loader shares ownership, so the parsed file and the open names last from one load to the
    // next.
    const auto texts = std::make_shared<TextStyles>(content, assets);
    assets.SetLoader<TextStyle>([texts](const std::string& name) { return texts->Load(name); },
                                std::make_shared<TextStyle>());
    const auto colorings = std::make_shared<Colorings>(content, assets);
    assets.SetLoader<Coloring>([colorings](const std::string& name) { return colorings->Load(name); },
                               nullptr);
}

} // namespace Engine
