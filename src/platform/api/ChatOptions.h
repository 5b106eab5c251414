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

/// Filters or changes incoming chat messages.
class IChatMiddleware {
public:
    virtual ~IChatMiddleware() = default;
    /// May change the message. Returns false to drop it.
    virtual bool Process(ChatMessage& message) = 0;
};

/// Chat servers that a game runs itself. Empty addresses fall back to the platform's.
struct CustomServer {
    std::string Host;
    int Port = 8883;
    std::string HistoryBaseUrl, ChatAuthBaseUrl;
    /// PEM file with the certificate authorities to trust. Empty to trust the system's.
    std::filesystem::path CaFile;
};

struct RetrySettings {
    bool Enabled = true;
    /// Maximum number of attempts, including the first one.
    int MaxRetries = 3;
    int RetryIntervalInMilliseconds = 1000;
};

struct ChatOptions {
    /// Called with the chat client as soon as the platform has created it.
    std::function<void(ChatClient&)> Initialized;
    /// Filters for incoming messages, called in this order. Messages of muted players are dropped first.
    std::vector<std::shared_ptr<IChatMiddleware>> InitialGlobalMiddlewares;
    std::optional<Platform::CustomServer> CustomServer;
    struct {
        RetrySettings Connection, Message;
    } Retry;
    /// Number of older messages that the game wants to show in a room. The chat client ignores it; the game passes it
    /// to GetMessageHistory.
    int HistoryDefaultLimit = 50;
    /// Registers the player with the chat service before connecting.
    bool AutoRegistration = true;
};

/// Credentials for the administration of the chat. Only for game servers and developer tools; never ship them to
/// players.
struct ChatManagementOptions {
    std::function<void(ChatManagementClient&)> Initialized;
    std::string ServiceUsername;
    /// Secret: never log or show it.
    std::string ServicePassword;
    /// Empty to use the platform's address.
    std::optional<std::string> ChatAuthBaseUrl;
};

}  // namespace Harrowen::Platform
