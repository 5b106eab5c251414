#pragma once

namespace Stratolance {

/// Type of a chat message. The numbers are part of the protocol. Players send User and PartyInvite; all other types
/// come from servers.
enum class ChatMessageType {
    User = 1,
    System = 4,
    ClanMemberJoined = 100,
    ClanMemberLeft = 101,
    ClanMemberKicked = 102,
    ClanMemberPromoted = 103,
    ClanMemberDemoted = 104,
    PlayerRankedUp = 105,
    ClanMemberApproved = 106,
    ClanPromoted = 107,
    ClanDemoted = 108,
    PartyInvite = 200,
    PartyMemberJoined = 201,
    PartyMemberLeft = 202,
    PartyMemberKicked = 203,
    Redacted = 300,
    EmptyMessage = 1000
};

}  // namespace Stratolance
