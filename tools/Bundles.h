#pragma once
#include <map>
#include <set>

#include "engine/data/Hash128.h"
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

  void Make();
  // Hands them to the content host, once the output is finished.
  void Publish() const;
  // What content names and does not find; told by every packing, until it is mended.
  std::vector<std::string> Problems() const { return survey.problems; }

private:
  // What a bundle is made of, beside itself.
  struct Needs {
    FIELDS(Needs, (std::string, name), (std::vector<std::string>, parts), (std::vector<std::string>, dependencies))
  };
  // What comes of reading all content.
  struct Survey {
    FIELDS(Survey, (std::vector<Needs>, needs), (std::vector<std::string>, problems))
  };
  using Uses = std::map<std::string, std::set<std::string>>;
  struct Content {
    std::string yaml;
    Engine::Hash128 hash;
  };

  void AddFolder(const Path& folder, const std::string& prefix);
  Survey TakeSurvey();
  Uses Follow();
  std::vector<std::string> LooseReferences() const;
  std::vector<Needs> Divide(const Uses& uses) const;

  OutputFolder& output;
  std::set<std::string> files;  // pictures, sounds and other data
  std::map<std::string, Content> contents;
  Survey survey;
};

}  // namespace Radez::QV::Tools
