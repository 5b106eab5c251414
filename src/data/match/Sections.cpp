/*
 * Instantiates MakeSection explicitly for the section types of this directory, so that their code
 * is generated in this translation unit. Other units can then link to these functions without
 * including the headers of the sections. The lines have no effect at run time, and their order
 * doesn't matter.
 */
#include "data/MakeSection.h"
#include "data/match/AdvancedMoveData.h"
#include "data/match/BasicMoveData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/BulletData.h"
#include "data/match/CloudsData.h"
#include "data/match/ControllerInputData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/DeathLogData.h"
#include "data/match/EnemyBehaviourData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/ExplosionEffectData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GyroData.h"
#include "data/match/JetCameraData.h"
#include "data/match/JetHealthData.h"
#include "data/match/JetMovementData.h"
#include "data/match/JetWeaponData.h"
#include "data/match/MatchmakingData.h"
#include "data/match/MissileData.h"
#include "data/match/NetworkingData.h"
#include "data/match/PictureInPictureData.h"
#include "data/match/ShipData.h"
#include "data/match/VoiceOverData.h"

namespace Stratolance {

// A new section type needs its header above and one line here. Without the line, a unit that sees
// only the declaration of MakeSection fails to link. A type must not be listed twice, because a
// program may contain only one explicit instantiation definition of it.
template SectionPointer MakeSection<AdvancedMoveData>();
template SectionPointer MakeSection<BasicMoveData>();
template SectionPointer MakeSection<BotPowerCalculationData>();
template SectionPointer MakeSection<BulletData>();
template SectionPointer MakeSection<CloudsData>();
template SectionPointer MakeSection<ControllerInputData>();
template SectionPointer MakeSection<CountermeasureData>();
template SectionPointer MakeSection<DeathLogData>();
template SectionPointer MakeSection<EnemyBehaviourData>();
template SectionPointer MakeSection<EnvironmentData>();
template SectionPointer MakeSection<ExplosionEffectData>();
template SectionPointer MakeSection<GamemodesData>();
template SectionPointer MakeSection<GyroData>();
template SectionPointer MakeSection<JetCameraData>();
template SectionPointer MakeSection<JetHealthData>();
template SectionPointer MakeSection<JetMovementData>();
// One line is enough for the sections of players and bots, because an instantiation belongs to the
// type and not to the section.
template SectionPointer MakeSection<JetWeaponData>();
template SectionPointer MakeSection<MatchmakingData>();
template SectionPointer MakeSection<MissileData>();
template SectionPointer MakeSection<NetworkingData>();
template SectionPointer MakeSection<PictureInPictureData>();
template SectionPointer MakeSection<ShipData>();
template SectionPointer MakeSection<VoiceOverData>();

}  // namespace Stratolance
