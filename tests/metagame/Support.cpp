#include "metagame/Support.h"
#include "data/ContentConfiguration.h"

namespace Stratolance {

MetagameTest::MetagameTest() {
    ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    ticks.Initialize();
}

}  // namespace Stratolance
