#pragma once
#include <QString>
#include <memory>

class HostChannels;
class HttpClient;
class Preferences;
class SecureStore;

/// What an instance of the application needs from outside.
struct Platform {
    std::shared_ptr<Preferences> preferences;  // what this device remembers
    std::shared_ptr<SecureStore> secrets;      // keeps the session and the learner's keys
    // reaches any server; our own is reached through `QueltaApiClient`
    std::shared_ptr<HttpClient> web;
    // what the program around the application does for it
    std::shared_ptr<HostChannels> host;
    QByteArray server;
    QString folder, version, location = "/splash";
};
