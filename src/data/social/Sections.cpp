/*
 * Explicitly instantiates MakeSection for the chat, clan, clan war and community data, so that
 * their code is generated here.
 */
#include "data/MakeSection.h"
#include "data/social/ChatData.h"
#include "data/social/ClanData.h"
#include "data/social/ClanWarsData.h"
#include "data/social/CommunityData.h"

namespace Stratolance {

template SectionPointer MakeSection<ChatData>();
template SectionPointer MakeSection<ClanData>();
template SectionPointer MakeSection<ClanWarsData>();
template SectionPointer MakeSection<CommunityData>();

}  // namespace Stratolance
