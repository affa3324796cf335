#include "engine/net/MultipartForm.h"

#include <random>

namespace Engine
{

MultipartForm::MultipartForm()
{
    std::random_device random;
    _boundary = "part-" + std::to_string(random()) + "-" + std::to_string(random());
}

void MultipartForm::Add(std::string_view name, std::string_view content, std::string_view contentType,
                        std::string_view fileName)
{
    _parts.append("--").append(_boundary);
    _parts.append("\r\nContent-Type: ").append(contentType);
    _parts.append("\r\nContent-Disposition: form-data; name=\"").append(name).append("\"");
    if (!fileName.empty())
        _parts.append("; filename=\"").append(fileName).append("\"");
    _parts.append("\r\n\r\n").append(content).append("\r\n");
}

} // namespace Engine
