#pragma once

#include <filesystem>

namespace Engine
{

// Draws the letters of a typeface that most texts are written with, finer than the game does it while it
// runs. LetterAtlas.h describes the two files that it writes, TARGET.letters and TARGET.edges.
void BakeLetters(const std::filesystem::path& typeface, std::filesystem::path target);

} // namespace Engine
