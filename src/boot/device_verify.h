#pragma once
#include <string>

namespace cr {

/// Shows the servers that a log-in comes from this client, now: the time in milliseconds since 1970, encrypted with
/// their public key (RSA, PKCS#1 1.5), in Base64.
std::string GetDeviceVerify();

}  // namespace cr
