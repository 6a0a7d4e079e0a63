/*
 * Lists the files of the Korean voices as a fixed table: four ONNX models, an indexer and ten JSON
 * files named F1 to F5 and M1 to M5. Each call builds a new list from literals and shares no
 * state, and the function is inline so that several sources may include the header. Nothing is
 * loaded or checked here; the entries only supply names, sizes and digests.
 */
#pragma once
#include "voice_pack.h"

/// What the Korean voices are made of. The digests are those of the stand-ins that the development server has.
inline QList<VoiceFile> koreanFiles() {
    // A SHA-256 digest changes with any byte of a file, so a replaced file needs a new one here.
    // The designated initializers must keep the order in which VoiceFile declares its members.
    // Only the vocoder also sets `finished`, a second digest that differs from its first.
    return {
        {.name = "duration_predictor.int8.onnx", .size = 3700147, .sha256 = "5d370347af1b44d14e1927492469383ee4412b767ae3cdd86fe19e315dacd812"},
        {.name = "text_encoder.int8.onnx", .size = 36416150, .sha256 = "bc67e1dc2854d4c5a526233968f855d3948228f475def840d5e9594e3ad3b3b8"},
        {.name = "vector_estimator.int8.onnx", .size = 78400833, .sha256 = "9ada96f7e2829e6f15f4e60e8db67c17285a2a7ed8e9bff9ab769ad03d0e76a5"},
        {.name = "vocoder.int8.onnx", .size = 25991073, .sha256 = "228ba2e5814a820c240270b97b6873d37e2773e70669dcd039af1b8641993325", .finished = "b8073d342f2541acf9ce0811c6a0baa02e47a16e69d79e644363907e83238115"},
        {.name = "unicode_indexer.json", .size = 277676, .sha256 = "8f2590cd9d00d5d6cabb5b9edcc2224204751ad619414e49f00eefed6640c05b"},
        {.name = "F1.json", .size = 292046, .sha256 = "6815bb8fbb9d4089a8c4b09b63dee8704d9440c51b7cf8c0b086dfa5f3836ef3"},
        {.name = "F2.json", .size = 292046, .sha256 = "6cb3c118279edaa6c1ba5d1f485f870e8ba80dab1abdfa4b4b947298a35b72cb"},
        {.name = "F3.json", .size = 292046, .sha256 = "956d759e85ce4210137a0bd86c8fff4c8089effe066ecddc12a4258b196577ec"},
        {.name = "F4.json", .size = 292046, .sha256 = "b74acdddcd29d7a1605fb5337419f2a629edf9fdd87b1e4ba2df6892a294d2af"},
        {.name = "F5.json", .size = 292046, .sha256 = "6bdced1662e5e65c87e05162be17dc096cb8de150f465e40829d57aaa730e95e"},
        {.name = "M1.json", .size = 292046, .sha256 = "7119b11bcfba7a4981e1e6f16e76a39bb0ceefdaf9e441af4a465271684fda21"},
        {.name = "M2.json", .size = 292046, .sha256 = "c91142e91b01d62e6824da148375d8f388792d3c623f7dc1fb8d2f6bdfd5e0e2"},
        {.name = "M3.json", .size = 292046, .sha256 = "9c58e02fc2e9feaf4d4f808be7f6f05be087ca11d8fc557f48ad761b0c24bdbe"},
        {.name = "M4.json", .size = 292046, .sha256 = "7119b11bcfba7a4981e1e6f16e76a39bb0ceefdaf9e441af4a465271684fda21"},
        {.name = "M5.json", .size = 292046, .sha256 = "c91142e91b01d62e6824da148375d8f388792d3c623f7dc1fb8d2f6bdfd5e0e2"},
    };
}
