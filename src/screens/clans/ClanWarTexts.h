#pragma once

#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/common/TopBarViewController.h"

/// Texts and colours that all views of clan wars share.
namespace Stratolance::ClanWarTexts {

// Colours of the player's clan, the opponent and the prizes
inline constexpr Engine::Color Ours = Engine::Color::Rgb(0x87E6FF), Theirs = Engine::Color::Rgb(0xFF7A90),
                               Prize = Engine::Color::Rgb(0xFFF6A7);

/// Returns the label and the remaining time. They are a single text, so that they are ordered correctly in languages
/// that are read from right to left.
std::string Countdown(const char* label, Engine::TimeSpan left);
/// Returns the days of the war in the player's time zone.
std::string Dates(Engine::DateTime start, Engine::DateTime end);
/// Returns the clan's name and tag as rich text.
std::string NameAndTag(const ClanWarOpponent& opponent);
/// Returns the fraction of all points in the war that the player's clan has scored, from 0 to 1. Returns 0.5 if nobody
/// has scored.
float OwnShare(int64_t score, int64_t opponentScore);
/// Returns a text that says how many boxes the player is earning or, if claimed is true, has received.
std::string Earning(int boxes, bool claimed);
/// Returns a text that says why the player's clan can't take part in a war that begins at start: too few of its members
/// have been active. Empty if the clan can take part.
std::string WhyIneligible(const ScreenServices& services, Engine::DateTime start);

}  // namespace Stratolance::ClanWarTexts
