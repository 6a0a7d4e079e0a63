#pragma once

class Session;

/// Lets the selected model correct the words of scans while the learner's consent is valid.
void offerScanRefiner(Session &session);
