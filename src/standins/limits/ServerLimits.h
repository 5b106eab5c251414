#pragma once

#include <cstddef>

namespace Stratolance {

/// So much at once, and as much more within each hour.
struct Allowance {
    double atOnce = 0, anHour = 0;
};

/// What a server has for all, and what it does for one before the others come first. Games in use, also on a long
/// evening, stay far below.
struct ServerLimits {
    // At the same time, of all
    size_t players = 500, matches = 30, chatters = 200;
    /// In each room of the chat: what players wrote, and news such as who has joined.
    size_t keptMessages = 100, keptNews = 20;

    /// Of one address: every account stays for ever, but friends may share an address.
    Allowance newAccounts{30, 30};
    /// Of all who live there: nobody talks with thirty voices.
    Allowance chatMessagesOfAddress{30, 7200};
    /// The same in the rooms for everybody, from which old messages go soon.
    Allowance publicMessagesOfAddress{30, 900};
    /// Tickets and reports, also from players who can't log in, and their bytes.
    Allowance callsForHelp{20, 20}, wordsForHelp{256 << 10, 64 << 10};
    /// One after each match.
    Allowance connectionReports{60, 120};

    // Of one account
    Allowance reports{10, 10};
    Allowance chatMessages{6, 1800};
    /// Documents of some hundred kilobytes, which games keep.
    Allowance configurations{40, 60};
    /// The best pilot earns less, and who reports victories without flying no more.
    Allowance experience{40'000, 80'000};
    /// Bytes by which the database grows for him, and what all players of an address may have beyond that.
    Allowance storage{256 << 10, 1 << 20}, storageOfAddress{4 << 20, 40 << 20};
    /// Changes of a clan or party that its other members hear of at once.
    Allowance news{60, 1200};
    /// Lines about one player in the chat of a clan or party. Players join, leave and join again.
    Allowance chatNews{6, 12};
    /// The same about all players. Everybody may join a new clan at once.
    Allowance chatNewsOfRoom{40, 60};
    /// His name, aircraft and the like, as his party sees them.
    Allowance looks{60, 1200};
    Allowance logLines{200, 600};
    /// That cost nothing, where the server takes no money.
    Allowance purchases{30, 60};
    /// Matches for which the others waited in vain. Who has missed more flies without them for a while.
    Allowance missedMatches{2, 2};
    /// The same of all who come from there: newcomers fly without the others then.
    Allowance missedMatchesOfAddress{4, 4};
};

}  // namespace Stratolance
