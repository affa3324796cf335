#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Engine
{
class IHttpClient;
class Stage;
} // namespace Engine

namespace Vorsk::Shared::Utils
{

// Where the cards of one list go, and who may put them there. The key and the token are secrets.
struct TaskBoardSettings
{
    std::string Address; // "https://" and the host
    std::string ApiKey;
    std::string Token;
    std::string ListId;
};

// Files bugs as cards on a task board. What fails is logged, without the address, which holds the secrets.
class TaskBoard
{
public:
    // The screen as a PNG file.
    using TakePicture = std::function<std::string()>;

    TaskBoard(TaskBoardSettings settings, Engine::IHttpClient& http, Engine::Stage& stage,
              TakePicture takePicture);

    // Answers the card's id.
    Engine::Task<std::optional<std::string>> CreateCardAsync(std::string name, std::string description);
    Engine::Task<> UploadStringAttachmentAsync(std::string cardId, std::string stringData,
                                               std::string fileName);
    // What the screen shows in a moment, when what has asked for it is gone from there.
    Engine::Task<> UploadImageAttachmentAsync(std::string cardId, std::string fileName);
    Engine::Task<> UploadImageAttachmentAsync(std::string cardId, std::string imageData,
                                              std::string fileName);

    static std::optional<std::string> GetCardIdFromResponse(std::string_view response);

private:
    std::string Authorization() const;
    Engine::Task<> AttachAsync(std::string cardId, std::string data, const char* contentType,
                               std::string fileName);

    const TaskBoardSettings _settings;
    Engine::IHttpClient& _http;
    Engine::Stage& _stage;
    const TakePicture _takePicture;
};

} // namespace Vorsk::Shared::Utils
