/*
 * Makes these types known by name alone, enough for pointers and references without their headers.
 */
#pragma once
#include "engine/data/Bytes.h"

namespace Engine {
class CellVisitor;
class CryptoError;
class DataError;
class FileError;
class FileNotFound;
class FlatArrayWriter;
class FormatError;
class NotFoundError;
struct DateTime;
struct PackedValue;
struct Preferences;
struct UrlParts;
struct WallClock;
}  // namespace Engine
