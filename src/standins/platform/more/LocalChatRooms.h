#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Makes players known to the chat's broker, lets them into rooms, and remembers what was said there. Who lets them in
/// proves to be the broker's administrator. Without "chat-broker.json", which says where the broker is, there is no
/// chat.
class LocalChatRooms final : public LocalService {
public:
    explicit LocalChatRooms(const std::filesystem::path& folder);
    ~LocalChatRooms() override;
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    struct Rooms;
    Engine::HttpAnswer Admit(const ServiceCall& call) const;
    Engine::HttpAnswer History(const ServiceCall& call) const;

    /// Null when there is no chat.
    const std::unique_ptr<Rooms> rooms;
};

}  // namespace Stratolance
