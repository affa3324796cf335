#include "engine/base/Sharing.h"

#include "engine/base/Application.h"
#include "engine/base/UriEscape.h"

namespace Engine
{

bool LetterShareSheet::Share(const SharedText& text)
{
    _application.OpenLink("mailto:?subject=" + EscapeUri(text.Subject) + "&body=" + EscapeUri(text.Text));
    return true;
}

} // namespace Engine
