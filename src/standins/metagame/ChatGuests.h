#pragma once

#include "standins/chat/LocalChat.h"

namespace Stratolance::Local {

class Account;
class Metagame;
class Request;

/// As the chat shows him to others. His party's code is for those whom he invites.
Engine::Json DescribeForChat(Request& request, const Account& player);

/// The metagame's players in the chat.
class ChatGuests final : public IChatGuests {
public:
    explicit ChatGuests(Metagame& metagame) : metagame(metagame) {}

    Engine::Json Describe(const std::string& playerId) override;
    bool LetsIn(const std::string& playerId, const std::string& password) override;
    bool MayEnter(const std::string& playerId, const std::string& room) override;
    Engine::Json SomebodyIn(const std::string& room, int64_t when) override;
    int64_t UnixNow() override;
    void Keep(const std::string& room, const ChatEntry& entry) override;
    void Forget(const std::string& room, const ChatEntry& entry) override;
    std::vector<ChatEntry> Recall(const std::string& room) override;

private:
    Metagame& metagame;
};

}  // namespace Stratolance::Local
