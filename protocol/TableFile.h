#pragma once
// A table as the server sends it and the device keeps it: rows of one flat array, encrypted for everybody who has the application.
#include <string>
#include <vector>

#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// Rows are records of protocol/tables, or of a class that is derived from one. No rows give a table too: its column names.
template <class Row>
Engine::Bytes PackTable(const std::vector<Row>& rows);
// All rows or, when something is wrong with one, an error that names it.
template <class Row>
std::vector<Row> UnpackTable(std::span<const std::byte> file);

// The column names alone.
Engine::Bytes PackEmptyTable(const TableInfo& table);

// For tables that are known only at run time: the flat array itself.
Engine::Bytes SealTable(std::span<const std::byte> flatArray, DataSet set);
Engine::Bytes OpenTable(std::span<const std::byte> file, DataSet set);

// What a table's file is called, without its ending: the digest of its short name, "A9-99-3E-..".
std::string ObfuscatedName(std::string_view shortName);

// Whether that is the SHA-256 of the file as it lies there. A missing file has none.
bool IsFileCorrect(const Engine::Path& file, std::span<const std::byte> digest);

template <class Row>
Engine::Bytes PackTable(const std::vector<Row>& rows) {
  return SealTable(Engine::PackRows(rows), Row::Set);
}

template <class Row>
std::vector<Row> UnpackTable(std::span<const std::byte> file) {
  return Engine::UnpackRows<Row>(OpenTable(file, Row::Set));
}

// Where the packer leaves a table for the server. A table without texts exists in English only.
inline std::string TableFileName(std::string_view shortName, std::string_view language = "en") {
  return "tables/" + std::string(shortName) + (language == "en" ? "" : "." + std::string(language)) + ".bin";
}

}  // namespace Radez::QV::Protocol
