#pragma once

#include "switcher/board/TutorialConfig.h"

#include <string>

namespace Vorsk::Shared
{
class LocalizationUtil;
}

namespace Vorsk::Game
{

class SwitcherGridView;
class TutorialSettings;

// The words of a tutorial step.
class GameTextTutorialPop
{
public:
    GameTextTutorialPop(const SwitcherGridView& board, const TutorialSettings& settings,
                        const Shared::LocalizationUtil& texts)
        : _board(board)
        , _settings(settings)
        , _texts(texts)
    {
    }

    void StartTutorialTextPop(Switcher::TutorialTextKey key);
    void CloseTutorialTextPop();

    // The panel that a text takes: one that covers nothing that the text is about.
    static int GetTopIndex(Switcher::TutorialTextKey key);
    std::string GetTextKey(Switcher::TutorialTextKey key) const;

private:
    const SwitcherGridView& _board;
    const TutorialSettings& _settings;
    const Shared::LocalizationUtil& _texts;
};

} // namespace Vorsk::Game
