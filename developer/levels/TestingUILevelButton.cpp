/*
 * Passes a click on to the list, with the button's own number and level data.
 */
#include "developer/levels/TestingUILevelButton.h"

#include "developer/levels/TestingUILevelsList.h"

namespace Vorsk::Developer
{

void TestingUILevelButton::OnCreate()
{
    _clicked = button->Clicked.Connect([this] { OnLevelButtonPressed(); });
}

void TestingUILevelButton::OnLevelButtonPressed()
{
    // Before AddLevel has set both, a click does nothing.
    if (testingUILevelsList && levelData)
        testingUILevelsList->LoadProgressionLevel(levelNr, *levelData);
}

} // namespace Vorsk::Developer
