#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Friendships, invitations and blocks. Players decide only about their own, and reach nobody who blocked them.
class LocalFriends final : public LocalService {
public:
    explicit LocalFriends(const std::filesystem::path& folder) : state(folder, "friends.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    /// From one player to another: an invitation or a block. Of friends, either one may be the first.
    struct Bond {
        std::string from, to;
        Engine::DateTime since;
        void Describe(Engine::Fields& fields) { fields("from", from)("to", to)("since", since); }
    };
    using Bonds = std::vector<Bond>;
    struct State {
        Bonds friends, invites, blocks;
        /// Who were friends once.
        Bonds past;
        /// Of invitations by link, with who made them. Each works once.
        Engine::OrderedMap<std::string, std::string> tokens;
        void Describe(Engine::Fields& fields) {
            fields("friends", friends)("invites", invites)("blocks", blocks)("past", past)("tokens", tokens);
        }
    };

    Engine::HttpAnswer Invitations(const std::string& deed, const std::string& player, const std::string& other);
    Engine::HttpAnswer Tokens(const ServiceCall& call);
    Engine::HttpAnswer Befriend(const std::string& player, const std::string& other);
    Engine::HttpAnswer Block(const std::string& player, const std::string& other);
    Engine::HttpAnswer Relationships(const ServiceCall& call) const;
    bool AreApart(const std::string& player, const std::string& other) const;
    /// Refuses when there was none.
    Engine::HttpAnswer Remove(Bonds& bonds, const std::string& from, const std::string& to);

    KeptState<State> state;
};

}  // namespace Stratolance
