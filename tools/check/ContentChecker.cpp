/*
 * Loads content through the asset store and gathers what goes wrong as lines of text. The pictures
 * are checked from their index, then the other files, whose folder decides the type to load. Names
 * of further assets and texts that are announced meanwhile go into a queue, which is worked
 * through last. Errors thrown within Try become mistakes, so one bad file doesn't end the run. The
 * mistakes are a set: the same line found twice is reported once.
 */
#include "tools/check/ContentChecker.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Sound.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/Font.h"
#include "engine/stage/PictureIndex.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/SkeletonData.h"
#include "engine/stage/motion/Timeline.h"

#include <sstream>
#include <vector>

namespace Engine
{

namespace
{

class Checker
{
public:
    // The handler holds this, so a checker must not be copied or moved. It only queues each name;
    // CheckNamed looks it up later.
    Checker(std::filesystem::path content, Assets& assets)
        : _content(std::move(content))
        , _assets(assets)
        , _named(assets.Named.Connect(
              [this](std::type_index type, const std::string& path, const std::string& place) {
                  _later.push_back({type, path, place});
              }))
    {
    }

    void CheckFile(const std::filesystem::path& file)
    {
        const std::string folder = file.begin()->string();
        // The name is relative to the folder and has no extension: "clips/menu/Open.json" gives
        // "menu/Open". Templates, in the last branch, keep their folder in the name.
        const std::string name = file.lexically_relative(folder).replace_extension().generic_string();
        if (folder == "clips")
            Check<Clip>(name);
        else if (folder == "timelines")
            Check<Timeline>(name);
        else if (folder == "skeletons")
            Check<SkeletonData>(name);
        else if (folder == "sounds")
            Check<SoundClip>(name);
        else if (file == "styles/Texts.json")
            CheckNames<TextStyle>(file);
        else if (file == "styles/Colorings.json")
            CheckNames<Coloring>(file);
        else if (folder == "texts")
            Try([&] { ReadDataFile(_content / file); });
        else
            CheckTemplate(std::filesystem::path(file).replace_extension().generic_string());
    }

    void CheckPictures()
    {
        // Without an index there is nothing to check, and that is no mistake.
        const auto index = ReadFile(_content / "pictures/index.json");
        if (index)
            for (const BakedPicture& picture : FromJson<PictureIndex>(*index).Pictures)
                if (!picture.Damage.empty())
                    Mistakes.insert("pictures/" + picture.Name + ".svg: " + picture.Damage);
    }

    void CheckNamed()
    {
        // What is looked up may name more.
        for (std::size_t index = 0; index < _later.size(); ++index)
        {
            // Copied on purpose: the lookup may add to the queue and move its elements while the
            // path is still in use. For the same reason the loop counts by index and asks for the
            // size each time.
            const auto [type, path, place] = _later[index];
            Try(
                [&]
                {
                    // Texts are no assets of the store, so they are looked up in the tables of the
                    // languages.
                    if (type == typeid(LocalizedString))
                        CheckText(path);
                    else
                        _held.push_back(_assets.Find(type, path));
                },
                place + ": ");
        }
    }

    std::set<std::string> Mistakes;

private:
    struct Name
    {
        std::type_index Type;
        std::string Path;
        std::string Place;
    };

    void Note(const std::string& mistakes, const std::string& place = "")
    {
        // A message may have several lines, and each becomes a mistake of its own with the place
        // in front. An empty message adds nothing.
        std::istringstream lines(mistakes);
        for (std::string line; std::getline(lines, line);)
            Mistakes.insert(place + line);
    }

    template <class Call>
    void Try(Call call, const std::string& place = "")
    {
        try
        {
            call();
        }
        catch (const std::exception& error)
        {
            Note(error.what(), place);
        }
    }

    template <class T>
    void Check(const std::string& name)
    {
        Try([&] { _assets.Get<T>(name); });
    }

    // Of a file with many assets.
    template <class T>
    void CheckNames(const std::filesystem::path& file)
    {
        Try(
            [&]
            {
                const DataValue assets = ReadDataFile(_content / file);
                // The names of the members at the top level are the names of the assets. A file
                // that holds no object has none to check.
                if (const auto* members = assets.As<DataValue::Members>())
                    for (const DataMember& member : *members)
                        Check<T>(member.Name);
            });
    }

    void CheckTemplate(const std::string& name)
    {
        Try(
            [&]
            {
                const Asset<Template> loaded = _assets.Get<Template>(name);
                // Noted before the template is built, so that these mistakes are kept even if
                // building throws.
                Note(loaded->Mistakes);
                // Nothing of it wakes.
                Object& object = _stage.Build(loaded->Root(), _stage.Root());
                // The players can tell what they miss only within a built tree, which is why
                // loading the template isn't enough.
                for (const auto* player : object.AllInTree<ClipPlayer>())
                    Note(player->Mistakes(), name + ".json: ");
                for (const auto* player : object.AllInTree<TimelinePlayer>())
                    Note(player->Mistakes(), name + ".json: ");
                object.Destroy();
            });
    }

    // Of a table, in every language.
    void CheckText(const std::string& text)
    {
        // "shop/title" is the key "title" in the table "shop". Without a slash the whole text
        // serves as both, because npos + 1 is 0.
        const std::string table = text.substr(0, text.find('/'));
        const std::string key = text.substr(text.find('/') + 1);
        const auto folder = _content / "texts";
        if (!std::filesystem::is_directory(folder))
            throw ContentError("there are no texts for \"" + text + "\"");
        for (const auto& locale : std::filesystem::directory_iterator(folder))
        {
            const auto file = locale.path() / (table + ".json");
            // Each table is read once per language and kept. If reading throws, nothing is stored,
            // and the next text of that table tries again.
            auto known = _tables.find(file);
            if (known == _tables.end())
                known = _tables.emplace(file, ReadDataFile(file)).first;
            if (!known->second.Find(key))
                throw ContentError(file.lexically_relative(_content).string() + " has no \"" + key + "\"");
        }
    }

    std::filesystem::path _content;
    Assets& _assets;
    Connection _named;
    std::vector<Name> _later;
    std::vector<std::shared_ptr<const void>> _held; // so that nothing is loaded and looked through again
    std::map<std::filesystem::path, DataValue> _tables;
    Stage _stage;
};

} // namespace

std::set<std::string> FindContentMistakes(const std::filesystem::path& content,
                                          const std::set<std::string>& others, Assets& assets)
{
    using namespace std::filesystem;
    Checker checker(content, assets);
    checker.CheckPictures();
    for (const auto& folder : directory_iterator(content))
    {
        const std::string name = folder.path().filename().string();
        // Pictures have been checked through their index already. Files that lie directly in the
        // content folder are passed over.
        if (!folder.is_directory() || others.contains(name) || name == "pictures")
            continue;
        for (const auto& file :
             recursive_directory_iterator(folder, directory_options::follow_directory_symlink))
            if (const auto kind = file.path().extension(); kind == ".json" || kind == ".ogg")
                checker.CheckFile(file.path().lexically_relative(content));
    }
    // Has to come last, since checking the files is what fills the queue.
    checker.CheckNamed();
    return checker.Mistakes;
}

} // namespace Engine
