#pragma once
#include <QString>
#include <memory>

class HostChannels;
class HttpClient;
class Preferences;
class SecureStore;

/// The dependencies of an `App` on its environment.
struct Platform {
    std::shared_ptr<Preferences> preferences;  // key-value store on this device
    std::shared_ptr<SecureStore> secrets;      // keychain: the session and API keys
    // for any server; our own is reached through `QueltaApiClient`
    std::shared_ptr<HttpClient> web;
    // services of the program around the application
    std::shared_ptr<HostChannels> host;
    QByteArray server;
    QString folder, version, location = "/splash";
};
