#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Harrowen::Platform {

class ChatClient;
class ChatManagementClient;
struct ChatMessage;

/// Looks at every message that comes in.
class IChatMiddleware {
public:
    virtual ~IChatMiddleware() = default;
    /// May change the message. False drops it.
    virtual bool Process(ChatMessage& message) = 0;
};

/// A chat of the game's own. What is empty is taken from the platform's addresses.
struct CustomServer {
    std::string Host;
    int Port = 8883;
    std::string HistoryBaseUrl, ChatAuthBaseUrl;
    /// Whom to trust in place of the system's authorities, as PEM.
    std::filesystem::path CaFile;
};

struct RetrySettings {
    bool Enabled = true;
    /// All attempts, the first one too.
    int MaxRetries = 3;
    int RetryIntervalInMilliseconds = 1000;
};

struct ChatOptions {
    /// Gets the client as soon as the platform has made it.
    std::function<void(ChatClient&)> Initialized;
    /// Asked in this order, after the list of muted players.
    std::vector<std::shared_ptr<IChatMiddleware>> InitialGlobalMiddlewares;
    std::optional<Platform::CustomServer> CustomServer;
    struct {
        RetrySettings Connection, Message;
    } Retry;
    /// How many messages of a room's past the game wants to show. It passes the number when it asks for them.
    int HistoryDefaultLimit = 50;
    /// Makes the player known to the chat before he connects.
    bool AutoRegistration = true;
};

/// For a game's server, or for its developers: players must not get these.
struct ChatManagementOptions {
    std::function<void(ChatManagementClient&)> Initialized;
    std::string ServiceUsername;
    /// A secret: never log or show it.
    std::string ServicePassword;
    /// None: the platform's.
    std::optional<std::string> ChatAuthBaseUrl;
};

}  // namespace Harrowen::Platform
