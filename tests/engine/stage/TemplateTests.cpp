/*
 * Reads objects from JSON texts and checks what comes out: components filled in, mistakes
 * collected, one template copied into another. Read sends a text through ParseData into a
 * Template, which looks up component names in the registry and assets through their loaders. Wrong
 * names and values end up as lines in Mistakes while the rest is still read, whereas text that is
 * not JSON throws. The fixture holds the registry and the assets, so a test can set a further
 * loader before it reads.
 */
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Engine
{

namespace
{

enum class Mood
{
    Calm,
    Wild
};
BOOST_DESCRIBE_ENUM(Mood, Calm, Wild)

struct Badge
{
    std::string Title;
    Vec2f Size;
};
BOOST_DESCRIBE_STRUCT(Badge, (), (Title, Size))

class Actor : public Component
{
public:
    int Lives = 5;
    Mood Present = Mood::Calm;
    Color Tint;
    std::vector<Badge> Badges;
    Ref<Actor> Partner;
    Asset<std::string> Speech;
};
BOOST_DESCRIBE_STRUCT(Actor, (), (Lives, Present, Tint, Badges, Partner, Speech))

class TemplateTest : public testing::Test
{
protected:
    TemplateTest()
    {
        components.Add<Actor>();
        // One path loads and every other throws, so a test gets a lost asset by naming another
        // one. The text "..." is what such an asset then holds.
        assets.SetLoader<std::string>(
            [](const std::string& path)
            {
                if (path != "speech/hello")
                    throw ContentError(path + " is missing");
                return std::make_shared<std::string>("Hello!");
            },
            std::make_shared<std::string>("..."));
    }

    Template Read(std::string_view text)
    {
        // The name goes to the parser and to the template, and every line of Mistakes begins with
        // it.
        return Template(ParseData(text, "play.json"), "play.json", components, assets);
    }

    ComponentRegistry components;
    Assets assets;
};

} // namespace

TEST_F(TemplateTest, FillsDescribedFieldsByName)
{
    const Template play = Read(R"({
        "Name": "Stage",
        "Children": [
            {
                "Name": "Cat",
                "Position": [1, 2],
                "Active": false,
                "Components": {
                    "Actor": {
                        "Present": "Wild", "Tint": "#FF000080", "Badges": [{ "Title": "First", "Size": [3, 4] }],
                        "Partner": "../Dog", "Speech": "speech/hello", "Enabled": false
                    }
                }
            },
            { "Name": "Dog", "Components": { "Actor": { "Lives": 9, "Partner": "/Cat" } } }
        ]
    })");
    EXPECT_EQ(play.Mistakes, "");
    const Object& cat = *play.Root().Children()[0];
    const auto& actor = cat.Get<Actor>();
    // Two numbers fill x and y and leave z at 0.
    EXPECT_EQ(cat.LocalPosition, (Vec3f{1, 2, 0}));
    EXPECT_FALSE(cat.IsActiveSelf());
    EXPECT_FALSE(actor.IsEnabled());
    // Cat does not name Lives, so the default of 5 stays, although the same component on Dog sets
    // 9.
    EXPECT_EQ(actor.Lives, 5);
    EXPECT_EQ(actor.Present, Mood::Wild);
    // The last two digits are the alpha: hexadecimal 80 is 128, and 128 / 255 is about 0.502.
    EXPECT_NEAR(actor.Tint.a, 0.5f, 0.01f);
    EXPECT_EQ(actor.Badges.at(0).Size, (Vec2f{3, 4}));
    EXPECT_EQ(actor.Partner->Lives, 9);
    // Cat and Dog point at each other, one by way of the parent and one from the root. As Cat
    // stands first, its reference can be followed only once Dog exists too.
    EXPECT_EQ(actor.Partner->Partner, &actor);
    EXPECT_EQ(*actor.Speech, "Hello!");
}

TEST_F(TemplateTest, NamesThePlaceOfEveryMistake)
{
    const Template play = Read(R"({
        "Name": 7,
        "Colour": "red",
        "Components": {
            "Singer": {},
            "Actor": {
                "Livez": 3,
                "Present": "Sleepy",
                "Partner": "Nobody",
                "Speech": "speech/lost",
                "Badges": [{ "Size": [1, 2, 3] }]
            }
        }
    })");
    EXPECT_EQ(play.Mistakes, R"(play.json:2: needs a text
play.json:3: "Colour" is unknown here
play.json:5: "Singer" is unknown here
play.json:7: "Livez" is unknown here
play.json:8: needs one of the names of Mood
play.json:9: no object at "Nobody"
play.json:10: speech/lost is missing
play.json:11: needs up to 2 numbers in brackets)");
    EXPECT_EQ(*play.Root().Get<Actor>().Speech, "...");
}

TEST_F(TemplateTest, TakesOverOthersWithChanges)
{
    auto button = std::make_shared<Template>(ParseData(R"({
        "Name": "Button",
        "Layer": 3,
        "Components": { "Actor": { "Lives": 1, "Tint": "#FF0000", "Partner": "Label" } },
        "Children": [{ "Name": "Label", "Components": { "Actor": { "Lives": 2 } } }]
    })",
                                                       "button.json"),
                                             "button.json", components, assets);
    // The loader gives the button for any path, so "ui/Button" finds it without a file.
    assets.SetLoader<Template>([button](const std::string&) { return button; }, nullptr);
    const Template play = Read(R"({
        "Children": [{
            "Template": "ui/Button",
            "Name": "Play",
            "Components": { "Actor": { "Lives": 7 } },
            "Changes": {
                "Label": {
                    "Position": [0, 5],
                    "Actor": { "Speech": "speech/hello" },
                    "Children": [{ "Name": "Dot" }]
                },
                "Lable": { "Active": false }
            },
            "Children": [{ "Name": "Star" }]
        }]
    })");
    // A change for a child that the template lacks is a mistake of play.json, not of button.json,
    // and the other changes still apply.
    EXPECT_EQ(play.Mistakes, "play.json:12: \"Lable\" is unknown here");
    const Object& copy = *play.Root().Children()[0];
    const auto& actor = copy.Get<Actor>();
    const Object& label = *copy.Children()[0];
    EXPECT_EQ(copy.Name, "Play");
    EXPECT_EQ(copy.Layer, 3);
    // Children of its own come after those of the template: Label is at 0, Star at 1.
    EXPECT_EQ(copy.Children()[1]->Name, "Star");
    // Naming Actor again changes the component that was copied and adds no second one.
    EXPECT_EQ(copy.Components().size(), 1u);
    EXPECT_EQ(actor.Lives, 7);
    EXPECT_EQ(actor.Tint, (Color{1, 0, 0, 1})) << "what is not named stays";
    // In button.json, Partner leads to the button's own Label. Were the pointer merely copied, it
    // would still lead there and not to the new Label.
    EXPECT_EQ(actor.Partner, &label.Get<Actor>()) << "references lead into the copy";
    EXPECT_EQ(label.LocalPosition.y, 5);
    EXPECT_EQ(label.Children()[0]->Name, "Dot");
    EXPECT_EQ(label.Get<Actor>().Lives, 2);
    EXPECT_EQ(*label.Get<Actor>().Speech, "Hello!");
}

// Each way home would read it again.
TEST_F(TemplateTest, StaysForTheNextTime)
{
    const TemporaryFolder content;
    AddTemplates(assets, content / "", components);
    WriteFileSafely(content / "play.json", R"({ "Name": "Stage" })");
    EXPECT_EQ(assets.Get<Template>("play")->Root().Name, "Stage");
    std::filesystem::remove(content / "play.json");
    // With the file gone, only what the assets keep can answer. The result of the first Get was a
    // temporary that ended with its statement, so nothing in the test holds the template.
    EXPECT_EQ(assets.Get<Template>("play")->Root().Name, "Stage");
}

TEST_F(TemplateTest, RefusesWhatIsNotJson)
{
    // In turn: nothing at all, a comma after the last field, a second value after the first, and a
    // text that is never closed.
    for (const char* text : {"", "{\n\"Name\": \"A\",\n}", "{}\n{}", "{\n\"Name\": \"A"})
        EXPECT_THROW(Read(text), ContentError) << text;
}

} // namespace Engine
