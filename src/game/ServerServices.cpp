#include "game/ServerServices.h"

#include "analytics/connection/NetMetricsReporter.h"
#include "core/environment/EnvironmentChooser.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "libs/mailbox/Mailbox.h"
#include "libs/remoteconfig/RemoteConfig.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/support/CustomerSupportConfiguration.h"

namespace Stratolance {

void UseServerServices(const std::string& url) {
    // Services on the same host as the metagame server have the same certificate.
    if (Engine::HostOfUrl(url) == EnvironmentChooser::CurrentEnvironment().quenzaServerURL) {
        Engine::TrustServer(url, EnvironmentChooser::CertificateFile());
    }
    Dravo::Mailbox::SetService(url);
    // Servers in two homes can have the same address, but not the same certificate.
    const std::string hash = AuthFile::HashOfCertificate();
    Dravo::Modules::CustomerSupportModule::CustomerSupportConfiguration::SetService(url, false,
                                                                                    hash.empty() ? url : hash);
    Dravo::NetMetricsReporter::SetService(url);
    Dravo::RemoteConfig::SetService(url);
}

}  // namespace Stratolance
