#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Friendships, invitations and blocks. Players can change only their own, and can't invite anyone who blocked them.
class LocalFriends final : public LocalService {
public:
    explicit LocalFriends(const std::filesystem::path& folder) : state(folder, "friends.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    /// A relation between two players. Invitations and blocks go from one player to the other; for friends, the order
    /// means nothing.
    struct Bond {
        std::string from, to;
        Engine::DateTime since;
        void Describe(Engine::Fields& fields) { fields("from", from)("to", to)("since", since); }
    };
    using Bonds = std::vector<Bond>;
    struct State {
        Bonds friends, invites, blocks;
        /// Everybody who has ever been friends, to tell whether a friendship is their first.
        Bonds past;
        /// Players who made an invitation link, by the link's token. Each link works once.
        Engine::OrderedMap<std::string, std::string> tokens;
        void Describe(Engine::Fields& fields) {
            fields("friends", friends)("invites", invites)("blocks", blocks)("past", past)("tokens", tokens);
        }
    };

    Engine::HttpAnswer Invitations(const std::string& deed, const std::string& player, const std::string& other);
    Engine::HttpAnswer MakeToken(const std::string& player);
    Engine::HttpAnswer ClaimToken(const std::string& player, const std::string& token);
    Engine::HttpAnswer Befriend(const std::string& player, const std::string& other);
    /// Returns the answer for two players who have just become friends. They must be friends.
    Engine::HttpAnswer Befriended(const std::string& player, const std::string& other) const;
    Engine::HttpAnswer Block(const std::string& player, const std::string& other);
    Engine::HttpAnswer Relationships(const ServiceCall& call) const;
    bool AreApart(const std::string& player, const std::string& other) const;
    /// Answers with an error if there is no such bond.
    Engine::HttpAnswer Remove(Bonds& bonds, const std::string& from, const std::string& to);

    KeptState<State> state;
};

}  // namespace Stratolance
