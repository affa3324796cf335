#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// How many moves are left.
class MovesContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> movesText;
    Engine::Ref<Engine::LocalizedText> movesLabel; // the word below; a duel has none
    Engine::Ref<Engine::Rect> movesConTarget;      // where moves that are left over fly from
    Engine::Ref<Engine::Object> FewMoves;          // warns during the last ones

    void SetMovesNumber(int moves);
    Engine::Rect& MovesCon() const { return *movesConTarget; }
};
BOOST_DESCRIBE_STRUCT(MovesContainerView, (), (movesText, movesLabel, movesConTarget, FewMoves))

} // namespace Vorsk::Game
