/*
 * Hands the client its start options: the scheduler's address, the metadata kept so far, and no
 * automatic pings.
 */
#include "match/server/scheduler/VarnelForwarder.h"

#include "match/server/settings/Environment.h"

namespace Stratolance::Match {

void VarnelForwarder::Initialize() {
    client.Initialize({.apiEndpoint = Environment::Current().varnelUrl, .autoPing = false, .metadata = metadata});
}

}  // namespace Stratolance::Match
