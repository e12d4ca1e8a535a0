/*
 * Builds a tree of nodes from the events of the YAML parser. TreeBuilder keeps a stack of the
 * lists and maps that have begun; a finished node goes into the one on top, and closing one moves
 * it into its parent. Mistakes are thrown with a line and get their file name in ParseContent.
 */
#include "engine/data/content/ContentNode.h"

#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/exceptions.h>
#include <yaml-cpp/parser.h>

#include <numeric>

namespace Engine {
namespace {

using Form = ContentNode::Form;

class TreeBuilder final : public YAML::EventHandler {
public:
  // This list around the document gives the outermost node a parent like any other. Take moves
  // that node out, so it is called once, at the end.
  TreeBuilder() { open.push_back({.form = Form::List}); }
  ContentNode Take() { return open.front().items.empty() ? ContentNode() : std::move(open.front().items.front()); }

  void OnNull(const YAML::Mark& mark, YAML::anchor_t) override { Add(At(mark, Form::Nothing)); }
  void OnScalar(const YAML::Mark& mark, const std::string&, YAML::anchor_t, const std::string& text) override {
    ContentNode node = At(mark, Form::Text);
    node.text = text;
    Add(std::move(node));
  }
  void OnSequenceStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t, YAML::EmitterStyle::value) override {
    open.push_back(At(mark, Form::List));
  }
  void OnSequenceEnd() override { Close(); }
  void OnMapStart(const YAML::Mark& mark, const std::string&, YAML::anchor_t, YAML::EmitterStyle::value) override {
    open.push_back(At(mark, Form::Map));
  }
  void OnMapEnd() override {
    CheckKeys(open.back());
    Close();
  }
  void OnAlias(const YAML::Mark& mark, YAML::anchor_t) override {
    At(mark, Form::Nothing).Refuse("anchors are not for content: use a template");
  }
  void OnDocumentStart(const YAML::Mark&) override {}
  void OnDocumentEnd() override {}

private:
  // The parser counts lines from 0, people from 1.
  static ContentNode At(const YAML::Mark& mark, Form form) { return {.form = form, .line = mark.line + 1}; }
  void Close() {
    ContentNode node = std::move(open.back());
    open.pop_back();
    Add(std::move(node));
  }
  void Add(ContentNode node) {
    ContentNode& parent = open.back();
    // As many keys as items means that a key comes next. In `name: Ok` the text name meets 0 and 0
    // and becomes a key; Ok then meets 1 and 0 and becomes its item.
    if (parent.IsMap() && parent.keys.size() == parent.items.size()) {
      if (!node.IsText()) node.Expected("the name of a key");
      parent.keys.push_back(std::move(node.text));
    } else {
      parent.items.push_back(std::move(node));
    }
  }
  static void CheckKeys(const ContentNode& map) {
    std::vector<std::size_t> order(map.keys.size());
    std::iota(order.begin(), order.end(), 0);
    // A stable sort keeps equal keys in the order of the file, so that the later one is refused.
    // For the keys b, a, b the order is 1, 0, 2, and the line of item 2 is reported.
    std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return map.keys[a] < map.keys[b]; });
    const auto twice =
        std::adjacent_find(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return map.keys[a] == map.keys[b]; });
    if (twice != order.end()) map.items[twice[1]].Refuse("the key " + map.keys[*twice] + " stands here twice");
  }

  std::vector<ContentNode> open;  // lists and maps that have begun; the first holds the document
};

}  // namespace

const ContentNode* ContentNode::Find(std::string_view key) const {
  for (std::size_t index = 0; index < keys.size(); ++index)
    if (keys[index] == key) return &items[index];
  return nullptr;
}

void ContentNode::Expected(const std::string& what) const {
  const std::string found = IsText() ? '"' + text + '"' : IsList() ? "a list" : IsMap() ? "a map" : "nothing";
  Refuse("expected " + what + ", found " + found);
}

void ContentNode::Refuse(const std::string& sentence) const { throw ContentMistake{line, sentence}; }

ContentNode ParseContent(std::string_view yaml, const std::string& file) {
  return InContentFile(file, [&] {
    TreeBuilder builder;
    std::istringstream stream{std::string(yaml)};
    try {
      // Reads the first document of the stream; an empty text has none, and Take then gives a
      // default node. A ContentMistake from the builder is no YAML::Exception and passes this
      // catch unchanged.
      YAML::Parser(stream).HandleNextDocument(builder);
    } catch (const YAML::Exception& error) {
      throw ContentMistake{error.mark.line + 1, error.msg + ": see the indents, quotes, brackets and colons here and in the line above"};
    }
    return builder.Take();
  });
}

}  // namespace Engine
