#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "switcher/petboard/PetStop.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{
class Text;
}

namespace Vorsk::Game
{

class PetBoardView;
class PetItemView;

// Tells at a glance how far the pet can go, what stops it, and which pieces help: a golden way, a ring at
// the stop with a tag over it, and a light at the column below.
class PetSigns : public Engine::Component
{
public:
    Engine::Ref<PetBoardView> Board;
    Engine::Ref<Engine::Object> Ground;  // all that lies on the pet board, at the middle of its lowest row
    Engine::Ref<Engine::Object> FreeWay; // with a piece for each column
    Engine::Ref<Engine::Object> Goal;    // its end
    Engine::Ref<Engine::Object> StopRing;
    Engine::Ref<Engine::Object> Tag;
    Engine::Ref<Engine::Text> Hits;
    std::vector<Engine::Ref<Engine::Object>> Colors; // on the tag, for pieces of one colour
    Engine::Ref<Engine::Object> AllColors;
    Engine::Ref<Engine::Object> Key;

    Engine::Ref<Engine::Object> Edge; // of the match-3 board, with a light for each column
    Engine::Ref<Engine::Object> Lights;
    Engine::Ref<Engine::Object> Columns; // of the match-3 board, lit up

    // For a level whose boards have their places.
    void SetUp(bool isPetLevel);

    void OnLateUpdate() override;

private:
    // In columns from the pet's start.
    void ShowWay(int steps, int stop) const;
    void ShowStop(const Switcher::PetStop& stop);
    // In columns; between two of them while the stop walks.
    void PlaceStop(float column) const;
    void Wake(const Switcher::ZandorItem* item);
    void LightColumns() const;
    // On the match-3 board, seen from the pet's: where a key has to come up.
    int FindKeyColumn(const Switcher::PetStop& stop) const;

    std::optional<Switcher::PetStop> _stop;
    int _petColumn = -1;
    bool _isShown = false;
    Engine::Ref<PetItemView> _awake;
};
BOOST_DESCRIBE_STRUCT(PetSigns, (),
                      (Board, Ground, FreeWay, Goal, StopRing, Tag, Hits, Colors, AllColors, Key, Edge,
                       Lights, Columns))

} // namespace Vorsk::Game
