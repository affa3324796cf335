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

    Box Bounds() const override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    // The letters stay as long as the words, style and box do.
    void Lay(const Engine::Font& font, Vec2f box);

    // Layouts ask for the size in every frame.
    struct Measured
    {
        const Engine::Font* Font = nullptr;
        std::string Content{};
        TextStyle Style{};
        float Width = 0;
        Vec2f Size{};
    };

    mutable Measured _measured;
    const Engine::Font* _laidFont = nullptr;
    std::string _laid;
    TextStyle _laidStyle;
    Vec2f _laidBox;
    std::vector<Glyph> _glyphs;
};
BOOST_DESCRIBE_STRUCT(Text, (Drawable), (Content, Style))

} // namespace Engine
