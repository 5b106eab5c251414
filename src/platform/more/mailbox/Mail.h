#pragma once

#include <functional>
#include <vector>

#include "engine/base/Json.h"

namespace Harrowen::Platform {

/// A news message for all players of the game.
struct Mail {
    std::string Id, Type;
    int64_t ReleaseEpoch = 0;
    std::string Title;
    Engine::OrderedMap<std::string, Engine::Json> Metadata;
    Engine::OrderedMap<std::string, std::string> Values;
    std::string Message;
    Engine::OrderedMap<std::string, Engine::Json> Resources;
    bool Claimed = false;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("type", Type)("releaseEpoch", ReleaseEpoch)("title", Title)("metadata", Metadata);
        fields("values", Values)("message", Message)("resources", Resources)("claimed", Claimed);
    }
    /// Compares only the identity of the message, not its content or whether it was claimed.
    friend bool operator==(const Mail& a, const Mail& b) {
        return a.Id == b.Id && a.Type == b.Type && a.ReleaseEpoch == b.ReleaseEpoch;
    }
};

/// A gift or reward for one player, who can claim it once.
struct Claim {
    std::string Id, Type;
    int64_t ReleaseEpoch = 0;
    std::string Message;
    Engine::OrderedMap<std::string, Engine::Json> Resources;
    bool Claimed = false;

    void Describe(Engine::Fields& fields) {
        fields("id", Id)("type", Type)("releaseEpoch", ReleaseEpoch)("message", Message);
        fields("resources", Resources)("claimed", Claimed);
    }
    friend bool operator==(const Claim& a, const Claim& b) {
        return a.Id == b.Id && a.Type == b.Type && a.ReleaseEpoch == b.ReleaseEpoch;
    }
};

inline size_t HashMail(const std::string& id, const std::string& type, int64_t releaseEpoch) {
    const std::hash<std::string> text;
    size_t hash = text(id) * 397;
    hash = (hash ^ text(type)) * 397;
    return hash ^ std::hash<int64_t>()(releaseEpoch);
}

struct MailsResponse {
    std::vector<Mail> Items;
};

struct ClaimsResponse {
    std::vector<Claim> Claims;
};

}  // namespace Harrowen::Platform

// Equal messages have equal hashes, so they can be kept in a std::unordered_set.
template <>
struct std::hash<Harrowen::Platform::Mail> {
    size_t operator()(const Harrowen::Platform::Mail& mail) const {
        return Harrowen::Platform::HashMail(mail.Id, mail.Type, mail.ReleaseEpoch);
    }
};
template <>
struct std::hash<Harrowen::Platform::Claim> {
    size_t operator()(const Harrowen::Platform::Claim& claim) const {
        return Harrowen::Platform::HashMail(claim.Id, claim.Type, claim.ReleaseEpoch);
    }
};
