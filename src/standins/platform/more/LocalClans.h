#pragma once

#include "standins/platform/KeptState.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The clans of every game, and recommendations of clans to join. Only members of sufficient rank can manage a clan.
class LocalClans final : public LocalService {
public:
    explicit LocalClans(const std::filesystem::path& folder) : state(folder, "clans.json") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;
    /// Returns false if there is no such clan.
    bool IsMember(const std::string& player, const std::string& clanId) const;

private:
    /// A member of a clan, or a player who applied.
    struct Membership {
        std::string player, message, approver;
        /// 1 for members, 2 for officers, 0 if the player isn't a member (yet).
        int level = 0;
        bool isDenied = false;
        void Describe(Engine::Fields& fields) {
            fields("player", player)("message", message)("approver", approver)("level", level)("isDenied", isDenied);
        }
        bool IsWaiting() const { return level == 0 && !isDenied; }
    };
    struct Clan {
        std::string id, game, owner;
        /// Set by the owner.
        std::string name, region, description;
        Engine::Json metadata;
        bool allowApplication = false, autoJoin = false;
        /// Members and applicants without the owner, in the order in which they applied.
        std::vector<Membership> memberships;
        void Describe(Engine::Fields& fields) {
            fields("id", id)("game", game)("owner", owner)("name", name)("region", region);
            fields("description", description)("metadata", metadata)("allowApplication", allowApplication);
            fields("autoJoin", autoJoin)("memberships", memberships);
        }
        int MemberCount() const;
        /// Returns 3 for the owner, and otherwise the level of the player's membership. 0 if there is none.
        int LevelOf(const std::string& player) const;
        Membership* Find(const std::string& player);
    };
    struct State {
        Engine::OrderedMap<std::string, Clan> clans;
        /// Player names by id.
        Engine::OrderedMap<std::string, std::string> players;
        void Describe(Engine::Fields& fields) { fields("clans", clans)("players", players); }
    };

    Engine::HttpAnswer Players(const ServiceCall& call);
    Engine::HttpAnswer Clans(const ServiceCall& call);
    Engine::HttpAnswer Create(const ServiceCall& call);
    Engine::HttpAnswer Change(Clan& clan, const ServiceCall& call);
    Engine::HttpAnswer Apply(Clan& clan, const ServiceCall& call);
    /// Approves, denies, promotes, demotes or removes a member; a player can also remove themselves.
    Engine::HttpAnswer Manage(Clan& clan, const std::string& deed, const ServiceCall& call);
    Engine::HttpAnswer Leave(Clan& clan, const std::string& player);
    Engine::HttpAnswer TransferOwnership(Clan& clan, const ServiceCall& call);
    Engine::HttpAnswer Recommend(const ServiceCall& call) const;

    Engine::HttpAnswer Done(Engine::Json more = Engine::Json::object()) const;
    Engine::Json PlayerJson(const std::string& id) const;
    Engine::Json Summary(const Clan& clan) const;
    Engine::Json Whole(const Clan& clan) const;
    bool IsInAClan(const std::string& player, const std::string& game) const;

    KeptState<State> state;
};

}  // namespace Stratolance
