#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Registers players with the chat's broker, gives them access to rooms, and stores the messages. Access is given only
/// to requests with the broker administrator's password. There is no chat without "chat-broker.json", which has the
/// broker's address.
class LocalChatRooms final : public LocalService {
public:
    explicit LocalChatRooms(const std::filesystem::path& folder);
    ~LocalChatRooms() override;
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct Rooms;
    Engine::HttpAnswer Admit(const ServiceCall& call) const;
    Engine::HttpAnswer History(const ServiceCall& call) const;

    /// Null if there is no chat.
    const std::unique_ptr<Rooms> rooms;
};

}  // namespace Stratolance
