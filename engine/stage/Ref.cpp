/*
 * Turns the use of an empty Ref into an exception that names the type.
 */
#include "engine/stage/Ref.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

namespace Engine
{

void ThrowEmptyRef(const std::type_info& type)
{
    throw InvalidOperationError("The " + FullTypeName(type) + " no longer exists, or was never set.");
}

} // namespace Engine
