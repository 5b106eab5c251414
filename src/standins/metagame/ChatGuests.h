#pragma once

#include <functional>

#include "standins/chat/LocalChat.h"

namespace Stratolance::Local {

class Account;
class Metagame;
class Request;

/// Returns the player's profile as the chat shows it to others. It leaves out the party's code, which only invited
/// players may know.
Engine::Json DescribeForChat(Request& request, const Account& player);

/// Provides the chat with the metagame server's players, and stores its messages in the server's database.
class ChatGuests final : public IChatGuests {
public:
    explicit ChatGuests(Metagame& metagame) : metagame(metagame) {}

    Engine::Json Describe(const std::string& playerId) override;
    bool LetsIn(const std::string& playerId, const std::string& password) override;
    bool MayEnter(const std::string& playerId, const std::string& room) override;
    int64_t UnixNow() override;
    bool Hides(const std::string& playerId, int64_t time) override;
    void Keep(const std::string& room, const ChatEntry& entry) override;
    void Forget(const std::string& room, const ChatEntry& entry) override;
    std::vector<ChatEntry> Recall(const std::string& room) override;

private:
    void Store(const std::function<void(Request& request)>& change);

    Metagame& metagame;
};

}  // namespace Stratolance::Local
