/*
 * Declares calls without fields that fetch tables or the asset key, which arrive in the Masters,
 * UserData and Meta of ResponseBase, and one that describes the running server in a payload of its
 * own.
 */
#pragma once
// Answers that matter for what comes with every answer: tables, and the key of the present assets.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

struct SyncsAllRequest {
  ENDPOINT(Get, "/syncs/all", Player, ResponseBase)
  FIELDS(SyncsAllRequest)
};

// Signed with the application's key, so it also works before the player has an account, unlike
// SyncsAllRequest.
struct SyncsMasterRequest {
  ENDPOINT(Get, "/syncs/master", Application, ResponseBase)
  FIELDS(SyncsMasterRequest)
};

struct SyncsAssetBundleKeyRequest {
  ENDPOINT(Get, "/syncs/asset_bundle_key", Application, ResponseBase)
  FIELDS(SyncsAssetBundleKeyRequest)
};

struct DebugVersionResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::string, Version), (std::string, Branch), (std::string, Revision), (std::string, DeployUser),
           (std::string, DeployedAt), (std::uint32_t, AssetBundleId), (std::string, AssetBundleKey), (std::string, AssetBundleCreatedAt))
  };
  FIELDS(DebugVersionResponse, (PayloadData, Payload))
};
struct DebugVersionRequest {
  ENDPOINT(Get, "/debug/version", Player, DebugVersionResponse)
  FIELDS(DebugVersionRequest)
};

}  // namespace Radez::QV::Protocol
