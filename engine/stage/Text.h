#pragma once

#include "engine/stage/Drawable.h"
#include "engine/stage/Font.h"

#include <string>

namespace Engine
{

// Words, on a canvas or in the world. They are shown as they are: a player's name cannot format anything.
class Text : public Drawable
{
public:
    std::string Content;
    TextStyle Style;

    // The size that the words take, for layouts; a width of 0 has no limit.
    Vec2f PreferredSize(float width = 0) const;
    // The stage's own when the style names none.
    const Engine::Font* Font() const;
    // Its letters, from the centre of a box. They stay as long as the words, style and box do; none without a
    // font.
    const TextLayout& Lay(Vec2f box);

    Box Bounds() const override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    // Layouts ask for the size in every frame.
    struct Measured
    {
        const Engine::Font* Font = nullptr;
        std::string Content{};
        TextStyle Style{};
        float Width = 0;
        Vec2f Size{};
    };

    struct Laid
    {
        const Engine::Font* Font = nullptr;
        std::string Content{};
        TextStyle Style{};
        Vec2f Box{};
        TextLayout Layout{};
    };

    mutable Measured _measured;
    Laid _laid;
};
BOOST_DESCRIBE_STRUCT(Text, (Drawable), (Content, Style))

} // namespace Engine
