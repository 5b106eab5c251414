#pragma once

#include "support/LocalServer.h"
#include "support/TestCertificate.h"

namespace Support {

/// Runs a real MQTT broker with encryption, on a free port of this machine.
struct Mosquitto {
    enum Admitted {
        Everybody,
        Nobody,
        /// Admits only "admin" with the password "secret", and clients that this account has added.
        KnownClients,
    };
    TestCertificate certificate;
    LocalServer server;

    explicit Mosquitto(Admitted admitted = Everybody) : server("sh", {"-c", Script(admitted)}) {}

private:
    std::string Script(Admitted admitted) const {
        std::string script = "cd {folder}; printf 'user root\\nlistener {port} 127.0.0.1\\ncertfile " +
                             certificate.ChainFile().string() + "\\nkeyfile " + certificate.KeyFile().string() +
                             "\\nallow_anonymous " + (admitted == Everybody ? "true" : "false") + "\\n' > conf; ";
        if (admitted == KnownClients) {
            script +=
                "test -f clients || mosquitto_ctrl dynsec init clients admin secret; "
                "echo plugin /usr/lib/*/mosquitto_dynamic_security.so >> conf; "
                "echo plugin_opt_config_file {folder}/clients >> conf; ";
        }
        return script + "exec /usr/sbin/mosquitto -c conf";
    }
};

}  // namespace Support
