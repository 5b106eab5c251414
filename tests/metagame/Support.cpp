#include "data/ContentConfiguration.h"
#include "metagame/Support.h"

namespace Stratolance {

MetagameTest::MetagameTest() {
    ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    ticks.Initialize();
}

}  // namespace Stratolance
