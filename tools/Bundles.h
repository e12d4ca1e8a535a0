#pragma once
#include <map>
#include <set>

#include "engine/data/Hash128.h"
#include "engine/data/content/ContentNode.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// The asset bundles of one build of the content: a file each in content/bundles, named like its bundle, with ".yaml" behind it when it is a
// scene, a template or settings. What content names there by its path comes along: a file below content/parts that one bundle needs lies
// inside it, one that several need is a bundle of its own, as is every other bundle.
//
// An artist's "name.glb" there becomes the mesh "name.mesh", in place of the one that the packer would shape. Whoever shows it chooses the
// materials, so its vertices take the colours of its textures.
//
// The content host finds them below assetbundles/<key>; the key is drawn from all of them, so it stands for one content for ever.
class BundleBuild {
public:
  BundleBuild(OutputFolder& output, const Path& content);

  // Made by code, where nobody has delivered a file of that name.
  void AddFile(const std::string& name, Recipe recipe, std::function<Bytes()> make);
  void AddContent(const std::string& name, std::string yaml);
  bool Has(const std::string& name) const { return files.contains(name) || contents.contains(name); }
  std::string Names() const;  // all, a line each

  // Content that cannot be read, or that names what is not there, raises a FormatError.
  void Make();
  // Once they are made: the bundle behind all that must be open before it.
  std::vector<std::string> AllFor(const std::string& name) const;
  // Hands them to the content host, once the output is finished.
  void Publish() const;

private:
  // What a bundle is made of, beside itself.
  struct Needs {
    FIELDS(Needs, (std::string, name), (std::vector<std::string>, parts), (std::vector<std::string>, dependencies))
  };
  using Uses = std::map<std::string, std::set<std::string>>;
  struct Content {
    std::string yaml;
    std::string file;  // empty for what the packer wrote
    Engine::Hash128 hash;
  };

  void AddFolder(const Path& folder, const std::string& prefix);
  std::vector<Needs> FindNeeds();
  Uses Follow();
  void ReadAll() const;
  std::string SourceOf(const std::string& place) const;
  std::vector<Needs> Divide(const Uses& uses) const;

  OutputFolder& output;
  std::set<std::string> files;  // pictures, sounds and other data
  std::map<std::string, Content> contents;
  std::vector<Needs> needs;  // in the order of their names
};

// Ends a line of content that the packer writes: a mistake in it is told at that line of the designer's file.
std::string WrittenFrom(const std::string& file, int line);
// What a map of that file says, to go before other fields: "a: 1, b: 2" and a comma. Nothing without a map.
std::string FieldsOf(const Engine::ContentNode* map, const std::string& file);

}  // namespace Radez::QV::Tools
