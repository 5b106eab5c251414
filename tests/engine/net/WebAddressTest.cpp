#include "engine/net/WebAddress.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(WebAddressTest, ReadsHostsStrictlyAndTrustsOnlyTlsAndThisMachine) {
    struct Case {
        const char* url;
        bool isWeb;
        const char* host;
        bool keepsSecrets;
    };
    for (const Case& one : {
             Case{"https://a.example/x", true, "a.example", true},
             {"HTTPS://A.example:443?x", true, "a.example", true},
             {"http://a.example#x", true, "a.example", false},
             {"https://[2001:db8::1]:8443", true, "[2001:db8::1]", true},
             {"http://localhost:8080", true, "localhost", true},
             {"http://[::1]:80/x", true, "[::1]", true},
             // User names, real and pretended
             {"https://name:password@a.example", true, "", true},
             {"https://good.example@evil.example", true, "", true},
             {"http://localhost@evil.example", true, "", false},
             {"http://localhost:80@evil.example", true, "", false},
             {"http://localhost\\@evil.example", true, "", false},
             {"http://evil.example\\@localhost", true, "", false},
             // Names that only look like this machine
             {"http://localhost.evil.example", true, "localhost.evil.example", false},
             {"http://127.0.0.1.evil.example", true, "127.0.0.1.evil.example", false},
             {"http://127.0.0.1%2eevil.example", true, "", false},
             {"http://localhost.", true, "localhost.", false},
             {"http://localhost\n.evil.example", true, "", false},
             {"http://evil.example://localhost", true, "evil.example", false},
             // Not on the web
             {"https:/x", false, "", false},
             {"https:\\\\a.example", false, "", false},
             {" https://a.example", false, "", false},
             {"ftp://localhost", false, "", false},
             {"a.example", false, "", false},
             {"", false, "", false},
         }) {
        EXPECT_EQ(IsWebAddress(one.url), one.isWeb) << one.url;
        EXPECT_EQ(HostOfUrl(one.url), one.host) << one.url;
        EXPECT_EQ(KeepsSecrets(one.url), one.keepsSecrets) << one.url;
    }
}
