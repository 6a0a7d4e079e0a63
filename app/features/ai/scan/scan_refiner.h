#pragma once

class Session;

/// Lets the chosen assistant tidy the words of a scan, from the moment the learner agrees to it
/// until they no longer do.
void offerScanRefiner(Session &session);
