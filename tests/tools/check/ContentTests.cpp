/*
 * Builds a small content folder with sound and broken files and checks that the checker lists
 * exactly the broken ones, each with its place. The fixture registers the components, clips and
 * templates the files use, as the checker reads them through the asset store. Each test file is
 * sound or has mistakes of its own, so a message can be traced to one cause.
 */
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Motion.h"
#include "tools/check/ContentChecker.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

namespace Engine
{

namespace
{

// Holds the two kinds of reference to be checked, a text key and the path of a template. Bad gets
// both wrong, Good neither.
class Sign : public Component
{
public:
    LocalizedString Words;
    AssetPath<Template> Next;
};
BOOST_DESCRIBE_STRUCT(Sign, (), (Words, Next))

class ContentTest : public testing::Test
{
protected:
    ContentTest()
    {
        components.Add<Sign>();
        AddMotion(components);
        AddClips(assets, content);
        AddTemplates(assets, content, components);
    }

    void Write(const std::string& name, std::string_view text)
    {
        // A stream doesn't create folders, so they are made first.
        const std::filesystem::path file = content / name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }

    // The order counts: the path is built from the folder, and at the end the store goes first and
    // the folder last.
    TemporaryFolder folder;
    const std::filesystem::path content = folder / "content";
    ComponentRegistry components;
    Assets assets;
};

} // namespace

TEST_F(ContentTest, FindsEveryMistakeWithItsPlace)
{
    // This isn't JSON at all, but its folder is named as one to leave out, so no message may come
    // of it.
    Write("levels/1.json", "not ours");
    Write("texts/en/default.json", R"({ "Hello": "Hello" })");
    // The curve moves a child named Head. Good has one and Bad doesn't, so the same clip is right
    // in one and wrong in the other.
    Write("clips/Nod.json",
          R"({ "Name": "Nod", "Curves": [{ "Target": "Head", "Field": "LocalRotation.z" }] })");
    Write("clips/Torn.json", R"({ "Name": )");
    Write("ui/Good.json", R"({
        "Name": "Good",
        "Components": {
            "Sign": { "Words": { "Key": "Hello" }, "Next": "ui/Good" },
            "ClipPlayer": { "Default": "Nod" }
        },
        "Children": [{ "Name": "Head" }]
    })");
    Write("ui/Bad.json", R"({
        "Name": "Bad",
        "Components": {
            "Sign": { "Words": { "Key": "Bye" }, "Next": "ui/Lost" },
            "ClipPlayer": { "Clips": { "Yes": "Nod" } }
        }
    })");
    Write("ui/Round.json", R"({
        "Children": [{ "Template": "ui/Round" }]
    })");
    EXPECT_THAT(FindContentMistakes(content, {"levels"}, assets),
                testing::ElementsAre(content.string() + "/clips/Torn.json:1: incomplete JSON",
                                     "ui/Bad.json: Clip \"Nod\": \"Bad/Head\" is missing",
                                     "ui/Bad.json:4: " + content.string() + "/ui/Lost.json is missing",
                                     "ui/Bad.json:4: texts/en/default.json has no \"Bye\"",
                                     "ui/Round.json:2: ui/Round.json holds itself"));
}

} // namespace Engine
