#pragma once

#include <cstddef>

namespace Stratolance {

/// An amount that may be used at once. It is refilled evenly, by `anHour` each hour.
struct Allowance {
    double atOnce = 0, anHour = 0;
};

/// What a server offers in total, and how much of it a single account or address may use. Even players who play all
/// evening stay far below these limits.
struct ServerLimits {
    // Maximum at the same time, over all clients
    size_t players = 500, matches = 30, chatters = 200;
    /// Warnings to the operator that one of these three is reached, for each of them.
    Allowance warnings{1, 1};
    /// Messages kept in each chat room: those that players wrote, and news such as who joined.
    size_t keptMessages = 100, keptNews = 20;

    /// New accounts per address. Accounts are kept forever, so the number is limited, but several friends may share an
    /// address.
    Allowance newAccounts{30, 30};
    /// Chat messages per address, over all its players.
    Allowance chatMessagesOfAddress{30, 7200};
    /// Chat messages in public rooms, per address. The limit is lower, because each message there displaces an older
    /// message of another player.
    Allowance publicMessagesOfAddress{30, 900};
    /// Tickets and reports to the help desk per address, and their size in bytes. Players can send them without a
    /// login.
    Allowance callsForHelp{20, 20}, wordsForHelp{256 << 10, 64 << 10};
    /// Reports on the quality of a match's connection, per address. Games send one after each match.
    Allowance connectionReports{60, 120};

    // Per account
    Allowance reports{10, 10};
    Allowance chatMessages{6, 1800};
    /// Downloads of configuration documents, each of which has some hundred kilobytes. Games cache them.
    Allowance configurations{40, 60};
    /// Experience from matches, before bonuses. The best players earn less; the limit stops accounts that report
    /// invented victories.
    Allowance experience{10'000, 25'000};
    /// Bytes by which an account's requests may enlarge the database. Once they are used up, its requests use
    /// storageOfAddress, which all players of an address share.
    Allowance storage{256 << 10, 1 << 20}, storageOfAddress{4 << 20, 40 << 20};
    /// Changes to the player's clan or party that are sent to its other members at once. New names and flags count too,
    /// but only for clans.
    Allowance news{60, 1200};
    /// News about one player in the chat room of a clan or party. Stops players from flooding it by joining and leaving
    /// again and again.
    Allowance chatNews{6, 12};
    /// News about all players in the chat room of a clan or party. The limit is higher, because many players may join a
    /// new clan at once.
    Allowance chatNewsOfRoom{40, 60};
    /// Updates of the player's name, aircraft and so on that are sent to their party.
    Allowance looks{60, 1200};
    /// Lines in the server's log that are caused by one client.
    Allowance logLines{200, 600};
    /// Free purchases, on a server that takes no money.
    Allowance purchases{30, 60};
};

}  // namespace Stratolance
