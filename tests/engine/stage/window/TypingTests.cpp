#include "engine/stage/ScreenTest.h"

#include <SDL.h>

#include <cstring>

namespace Engine
{

namespace
{

class Typing : public ScreenTest
{
protected:
    void Send(SDL_Event event)
    {
        SDL_PushEvent(&event);
        window->RunFrame(stage, *renderer);
    }
};

} // namespace

TEST_F(Typing, ReachesTheGameAsItIsComposedAndAccepted)
{
    stage.Input.TypesInto = 1;
    window->RunFrame(stage, *renderer);
    EXPECT_TRUE(SDL_IsTextInputActive());

    SDL_Event editing{.type = SDL_TEXTEDITING};
    std::strcpy(editing.edit.text, "にほん");
    Send(editing);
    EXPECT_EQ(stage.Input.ComposedText(), "にほん");
    SDL_Event longEditing{.type = SDL_TEXTEDITING_EXT};
    longEditing.editExt.text = SDL_strdup("にほんにほんにほんにほん");
    Send(longEditing);
    EXPECT_EQ(stage.Input.ComposedText(), "にほんにほんにほんにほん");

    std::strcpy(editing.edit.text, "");
    SDL_PushEvent(&editing);
    SDL_Event accepted{.type = SDL_TEXTINPUT};
    std::strcpy(accepted.text.text, "日本");
    Send(accepted);
    EXPECT_EQ(stage.Input.ComposedText(), "");
    ASSERT_EQ(stage.Input.Keystrokes().size(), 1u);
    EXPECT_EQ(stage.Input.Keystrokes()[0].Text, "日本");

    SDL_Event key{.type = SDL_KEYDOWN};
    key.key.keysym.sym = SDLK_v;
    key.key.keysym.mod = KMOD_LCTRL;
    Send(key);
    EXPECT_TRUE(stage.Input.WentDown(SDLK_v));
    EXPECT_TRUE(stage.Input.Keystrokes()[0].Has(KeyModifier::Command));
    EXPECT_FALSE(stage.Input.Keystrokes()[0].Has(KeyModifier::Shift));
}

TEST_F(Typing, EndsWhenThePlayerClosesThePhonesKeyboard)
{
    const Connection closed = stage.Input.KeyboardClosed.Connect(
        [&]
        {
            EXPECT_TRUE(stage.Input.WentDown(SDLK_a)); // what was typed before counts
            stage.Input.TypesInto = 0;
        });
    for (int time = 0; time < 2; ++time)
    {
        stage.Input.TypesInto = 1;
        window->RunFrame(stage, *renderer);
        ASSERT_TRUE(SDL_IsTextInputActive());
        SDL_StopTextInput(); // as SDL does then
        SDL_Event key{.type = SDL_KEYDOWN};
        key.key.keysym.sym = SDLK_a;
        Send(key);
        EXPECT_FALSE(SDL_IsTextInputActive());
        EXPECT_EQ(stage.Input.TypesInto, 0);
    }
}

TEST_F(Typing, SharesTheClipboardWithOtherPrograms)
{
    window->RunFrame(stage, *renderer);
    SDL_SetClipboardText("from outside");
    EXPECT_EQ(stage.Input.Clipboard.Read(), "from outside");
    stage.Input.Clipboard.Write("from the game");
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    EXPECT_STREQ(text.get(), "from the game");
}

} // namespace Engine
