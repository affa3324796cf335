/*
 * Checks how texts are looked up by table and key, filled with arguments and kept up to date on
 * labels. The fixture writes small JSON files, one folder per locale and one file per table, and
 * only then builds the Localization that reads them. Log lines are gathered in a vector, so a test
 * can count complaints. The last test goes the whole way, from a change of locale to the content
 * of a Text on a stage.
 */
#include "engine/base/Log.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>

namespace Engine
{

using testing::ElementsAre;
using testing::HasSubstr;

class Translations : public testing::Test
{
protected:
    Translations()
    {
        Write("en/default.json",
              R"({ "Play": "Play", "Hello": "{0} says hello to {1}!", "Odd": "{a} {7} {" })");
        Write("en/Meta.json", R"({ "Play": "Play with pets" })");
        Write("de/default.json", R"({ "Play": "Spielen" })");
        // Built here and not as a plain member, because the files have to exist before the texts
        // are read.
        words.emplace(texts, "en");
    }

    void Write(const std::string& file, const std::string& text) const
    {
        std::filesystem::create_directories((texts / file).parent_path());
        std::ofstream(texts / file) << text;
    }

    TemporaryFolder folder;
    const std::filesystem::path texts = folder / "texts";
    std::vector<std::string> log;
    // The sink writes into the log, so it is declared after it and destroyed before it.
    LogSink sink{[this](LogLevel, std::string_view line) { log.emplace_back(line); }};
    std::optional<Localization> words;
};

TEST_F(Translations, PutArgumentsInAsTheyAre)
{
    EXPECT_EQ(words->Get("Meta", "Play"), "Play with pets");
    // Placeholders inside an argument are not filled again, and markup signs pass through
    // unchanged.
    EXPECT_EQ(words->Get("default", "Hello", {"{1}", "{0} <b>"}), "{1} says hello to {0} <b>!");
    EXPECT_EQ(words->Get("default", "Hello", {"Max"}), "Max says hello to {1}!");
    // A name, a number beyond the arguments and a brace that never closes stay as written.
    EXPECT_EQ(words->Get("default", "Odd", {"x"}), "{a} {7} {");
}

TEST_F(Translations, RunAsTheirLanguageDoesWhateverTheNames)
{
    const Font font({ContentFolder() / "fonts/more-letters.ttf"}, nullptr);
    // Names in a right-to-left script, also with digits or Latin letters behind them. The last two
    // carry stray Unicode isolate marks: a closing one could end an isolate around the name too
    // early, an opening one could draw the rest of the sentence in.
    for (const std::string name : {"דן", "דן 7", "דן Max", "דן\u2069\u2069", "\u2068דן"})
    {
        const std::string text = words->Get("default", "Hello", {name, "שרה"});
        const TextLayout layout = font.Lay(text, {}, {});
        // Finds the cell by the byte at which the word begins in the text, and answers its left
        // edge on the screen.
        const auto placeOf = [&](const char* word)
        { return std::ranges::find(layout.Cells, text.find(word), &TextCell::Byte)->Min.x; };
        EXPECT_LT(placeOf("דן"), placeOf("says")) << text;
        EXPECT_LT(placeOf("says"), placeOf("hello")) << text;
        EXPECT_LT(placeOf("hello"), placeOf("שרה")) << text;
        EXPECT_LT(placeOf("שרה"), placeOf("!")) << text;
    }
}

TEST_F(Translations, AnswerTheKeyOfWhatIsMissingAndLogItOnce)
{
    // Asked twice, yet the log below holds one line for each missing text.
    for (int time = 0; time < 2; ++time)
    {
        EXPECT_EQ(words->Get("default", "Bye"), "Bye");
        EXPECT_EQ(words->Get("Core", "Play"), "Play");
    }
    EXPECT_THAT(log, ElementsAre(HasSubstr("Bye"), HasSubstr("Core")));
    EXPECT_FALSE(words->Has("Core", "Play"));

    // A number is no text: the log names the file and the line.
    Write("fr/default.json", R"({ "Play": 1 })");
    words->SetLocale("fr");
    EXPECT_THAT(log.back(), HasSubstr("default.json:1"));
    EXPECT_EQ(words->Get("default", "Play"), "Play");
}

TEST_F(Translations, BeginWithTheNearestLocale)
{
    struct
    {
        const char* Preferred;
        const char* Chosen;
    } const cases[] = {{"de", "de"}, {"de_AT", "de"}, {"de-CH", "de"}, {"pl", "en"}, {"", "en"}};
    for (const auto& [preferred, chosen] : cases)
        EXPECT_EQ(Localization(texts, preferred).Locale(), chosen) << preferred;
    // Sorted by name, as "en" was written first.
    EXPECT_THAT(words->Locales(), ElementsAre("de", "en"));
    EXPECT_EQ(Localization(texts / "nowhere", "de").Get("default", "Play"), "Play");
}

TEST_F(Translations, AreWrittenAgainWhenTheyChange)
{
    Stage stage;
    Scope services([this](ContainerBuilder& builder) { builder.Instance(*words); });
    // The label below gets its texts from these services, so they are set before it is
    // instantiated.
    stage.Root().SetServices(services);
    Object source;
    source.Add<Text>();
    source.Add<LocalizedText>().String.Key = "Play";
    Object& label = stage.Instantiate(source, stage.Root());
    // A reference to the label's own content, so each check reads what is shown at that moment.
    const std::string& shown = label.Get<Text>().Content;
    EXPECT_EQ(shown, "Play");

    words->SetLocale("nowhere");
    EXPECT_EQ(shown, "Play");
    words->SetLocale("de");
    EXPECT_EQ(shown, "Spielen");
    words->SetLocale("en");
    // A new String is picked up by the next frame; a locale change above needed none.
    label.Get<LocalizedText>().String = {"default", "Hello", {"Max", "Zoë"}};
    stage.Step({});
    EXPECT_EQ(shown, "Max says hello to Zoë!");
    label.Get<LocalizedText>().String.Arguments[0] = "Ann";
    // Refresh writes the changed argument at once, without a frame.
    label.Get<LocalizedText>().Refresh();
    EXPECT_EQ(shown, "Ann says hello to Zoë!");
}

} // namespace Engine
