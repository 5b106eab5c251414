/*
 * Instantiates MakeSection for ten data classes, so that this translation unit holds the code that
 * builds their sections.
 */
#include "data/MakeSection.h"
#include "data/game/AccountSyncData.h"
#include "data/game/AnalyticsEventsData.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/game/OnboardingConfigData.h"
#include "data/game/PlayerReportData.h"
#include "data/game/RemoteNotificationsData.h"
#include "data/game/TessalConfigData.h"
#include "data/game/UpdateData.h"

namespace Stratolance {

// An explicit instantiation needs the complete type, which is why the header of each class is
// included above. A type may be explicitly instantiated only once in the program.
template SectionPointer MakeSection<AccountSyncData>();
template SectionPointer MakeSection<AnalyticsEventsData>();
template SectionPointer MakeSection<ConstantsData>();
template SectionPointer MakeSection<DivAduzData>();
template SectionPointer MakeSection<IAPPiggyBankData>();
template SectionPointer MakeSection<OnboardingConfigData>();
template SectionPointer MakeSection<PlayerReportData>();
template SectionPointer MakeSection<RemoteNotificationsData>();
template SectionPointer MakeSection<TessalConfigData>();
template SectionPointer MakeSection<UpdateData>();

}  // namespace Stratolance
