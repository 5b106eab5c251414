/*
 * Instantiates MakeSection explicitly for the data classes of player progress. This places the
 * code of these functions in this translation unit, so that others can link to it without
 * including the classes' headers.
 */
#include "data/MakeSection.h"
#include "data/progress/BattlePassData.h"
#include "data/progress/LeaderboardData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/QuestData.h"
#include "data/progress/RankData.h"
#include "data/progress/RatingData.h"
#include "data/progress/ScoreData.h"

namespace Stratolance {

template SectionPointer MakeSection<BattlePassData>();
template SectionPointer MakeSection<LeaderboardData>();
template SectionPointer MakeSection<LeaguesData>();
template SectionPointer MakeSection<MilitaryContractsData>();
template SectionPointer MakeSection<QuestData>();
template SectionPointer MakeSection<RankData>();
template SectionPointer MakeSection<RatingData>();
template SectionPointer MakeSection<ScoreData>();

}  // namespace Stratolance
