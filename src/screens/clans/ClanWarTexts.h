#pragma once

#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/common/TopBarViewController.h"

/// What all views of clan wars say alike.
namespace Stratolance::ClanWarTexts {

// The own side, the other one, and what is at stake
inline constexpr Engine::Color Ours = Engine::Color::Rgb(0x87E6FF), Theirs = Engine::Color::Rgb(0xFF7A90),
                               Prize = Engine::Color::Rgb(0xFFF6A7);

/// One text, so that it reads well in every direction.
std::string Countdown(const char* label, Engine::TimeSpan left);
std::string Dates(Engine::DateTime start, Engine::DateTime end);
/// For rich text.
std::string NameAndTag(const ClanWarOpponent& opponent);
/// The own clan's part of all points; half without any.
float OwnShare(int64_t score, int64_t opponentScore);
/// How many boxes the player earns or has received.
std::string Earning(int boxes, bool claimed);
/// Why the player's clan can't fight in a war, if its members were away for too long by then. Empty otherwise.
std::string WhyIneligible(const ScreenServices& services, Engine::DateTime start);

}  // namespace Stratolance::ClanWarTexts
