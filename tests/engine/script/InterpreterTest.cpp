/*
 * Runs small Lua scripts through the engine's interpreter and checks what reaches the C++
 * functions they call, and what comes out when a script fails. Functions and constants are
 * registered first, then Run takes the script's text and a name that turns up again in the error's
 * Where. Many tests are tables of scripts: each is run and its result compared with the text
 * beside it. The cases for limits expect a ScriptError whose Why contains a given phrase, next to
 * honest scripts that must pass.
 */
#include "engine/script/Interpreter.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Interpreter, ConvertsArgumentsByTheTypeOfTheParameter) {
  Interpreter lua;
  std::string seen;
  // The two parameters differ when the script gives nothing: the optional one stays empty and
  // prints "none", the plain one becomes an empty text.
  lua.Function("texts", [&](std::optional<std::string> maybe, std::string text) { seen += maybe.value_or("none") + "," + text + ";"; });
  // What does not fit is expected to be converted without an error: -1 arrives in the byte as 255,
  // 256.9 loses its fraction and wraps to 0, and 1e30 becomes 0. The flag follows Lua, where the
  // number 0 is true, so 0 gives 1 and only false or a missing argument gives 0 here.
  lua.Function("numbers", [&](float real, std::uint8_t byte, std::int32_t number, bool flag) {
    seen += std::to_string(real) + "," + std::to_string(byte) + "," + std::to_string(number) + "," + std::to_string(flag) + ";";
  });
  // A list is read up to its first nil: {'a', 'b', nil, 'c'} arrives as two texts.
  lua.Function("list", [&](std::vector<std::string> texts) { seen += std::to_string(texts.size()) + ";"; });
  lua.Function("name", [](std::uint32_t id) { return "story_" + std::to_string(id); });
  lua.Set("CODE", 10000003u);
  const struct {
    const char* script;
    std::string expected;
  } cases[] = {
      {"texts()", "none,;"},
      {"texts(12, 'x')", "12,x;"},
      {"texts(tostring(CODE), CODE)", "10000003,10000003;"},
      {"numbers()", "0.000000,0,0,0;"},
      {"numbers('1.5', -1, 1e30, 0)", "1.500000,255,0,1;"},
      {"numbers(0/0, 256.9, -2.7, false)", "nan,0,-2,0;"},
      {"list({'a', 'b', nil, 'c'})", "2;"},
      {"texts(name(7))", "story_7,;"},
  };
  for (const auto& each : cases) {
    seen.clear();
    lua.Run(each.script, "test");
    // The sign printed in front of a nan differs between platforms, so whatever stands before
    // "nan" is cut off.
    if (std::string(each.script).find("0/0") != std::string::npos) seen = seen.substr(seen.find("nan"));
    EXPECT_EQ(seen, each.expected) << each.script;
  }
  EXPECT_THROW(lua.Run("list('no list')", "test"), ScriptError);
}

TEST(Interpreter, TellsWhereAScriptIsWrongAndHandsTheGamesOwnErrorsOn) {
  Interpreter lua;
  // An exception thrown by a registered function has to cross the running script and leave Run
  // with its own type, not wrapped in a ScriptError.
  lua.Function("fail", []() { throw std::out_of_range("the game's own"); });
  EXPECT_THROW(lua.Run("fail()", "story 7"), std::out_of_range);
  try {
    lua.Run("local a = 1\nnothing()", "story 7");
    FAIL();
  } catch (const ScriptError& error) { EXPECT_EQ(error.Where(), "story 7:2"); }
  EXPECT_THROW(lua.Run("while true do end", "story 7"), ScriptError);
  EXPECT_THROW(lua.Run("if", "story 7"), ScriptError);
  EXPECT_THROW(lua.Run("\x1bLua", "story 7"), ScriptError) << "a compiled chunk";
  // Code could be loaded from elsewhere with some of these, and pcall or xpcall would let a script
  // catch an error and carry on. The name is also given as the script's name, so a failed assert
  // tells which one is still there.
  for (const char* name :
       {"load", "loadstring", "loadfile", "dofile", "require", "package", "pcall", "xpcall", "coroutine", "os", "io", "debug"})
    lua.Run(std::string("assert(") + name + " == nil)", name);
  lua.Run("assert(string.dump == nil and bit32 and math.floor(1.5) == 1)", "libraries");
}

TEST(Interpreter, TakesALongLineOfJapaneseApart) {
  Interpreter lua;
  // The letter takes three bytes in UTF-8, one lead byte and two from 128 to 191, so 600 bytes
  // must give 200 matches. Being a raw string, it leaves \128 and \191 for Lua to turn into bytes.
  lua.Run(R"(local count = 0
             for letter in ('あ'):rep(200):gmatch("[^\128-\191][\128-\191]*") do count = count + 1 end
             assert(count == 200))",
          "letters");
}

TEST(Interpreter, StopsAScriptThatHidesInTheLibrary) {
  // Here nearly all the time would pass inside a single library call, where counting Lua's own
  // instructions does not help. The patterns backtrack over many ways to split the text; the plain
  // find could compare about 2^21 bytes at each of 2^21 places. In gmatch a leading '^' is no
  // anchor but an ordinary character, hence a text made of '^', and the call is refused although
  // nobody iterates. The last case drops each text at once, so the endless loop is the reason
  // expected and not the memory.
  const struct {
    const char *script, *why;
  } cases[] = {
      {"(('a'):rep(3000)):find('.-.-.-.-.-b')", "too long"},
      {"(('a'):rep(3000)):find('[a-c]*[^b]-%l*%w+b')", "too long"},
      {"(('a'):rep(30)):find(('a?'):rep(30) .. ('a'):rep(30))", "too long"},
      {"(('^'):rep(2000)):gmatch('^.-.-.-b')", "too long"},
      {"(('a'):rep(2^22)):find(('a'):rep(2^21) .. 'b', 1, true)", "too long"},
      {"local list = {} for i = 1, 100000 do list[i] = i end table.sort(list)", "too long"},
      {"while true do local text = ('x'):rep(2^22) end", "does not come to an end"},
  };
  for (const auto& each : cases) {
    try {
      Interpreter().Run(each.script, "story 7");
      ADD_FAILURE() << each.script;
    } catch (const ScriptError& error) { EXPECT_NE(error.Why().find(each.why), std::string::npos) << error.what(); }
  }
  // An honest one never notices, whatever the length and the language of its texts.
  Interpreter().Run(R"(
    assert(('  a b '):gsub('^%s*(.-)%s*$', '%1') == 'a b')
    assert((('a '):rep(5000)):gsub('^%s*(.-)%s*$', '%1'):len() == 9999)
    local letters = 0
    for letter in (('空の島'):rep(500)):gmatch('[^\128-\191][\128-\191]*') do letters = letters + 1 end
    assert(letters == 1500)
    local settings = {}
    for name, value in (('name = value, '):rep(200)):gmatch('([%w_]+)%s*=%s*(%w+)') do settings[name] = value end
    assert(settings.name == 'value')
    assert(('a*b*c*d*e*f-g-h-'):rep(100):find('*f-g-h-', 1, true) == 10))",
                    "story 8");
}

TEST(Interpreter, StopsAScriptThatWouldFillTheMemory) {
  // One text of 2^27 bytes must fail by itself, the others by adding up. With long the texts come
  // from C++; with keep and blend the script holds a single text of 2^20 bytes, yet handing it
  // over 200 times is expected to be refused as well. A finalizer is turned down as soon as the
  // metatable is set.
  const struct {
    const char *script, *why;
  } cases[] = {
      {"local text = ('x'):rep(2^27)", "memory"},
      {"local all = {} for i = 1, 200 do all[i] = ('x'):rep(2^20) end", "memory"},
      {"local all = {} for i = 1, 200 do all[i] = long() end", "memory"},
      {"local text = ('x'):rep(2^20) for i = 1, 200 do keep({text}) end", "memory"},
      {"local values = {[('x'):rep(2^20)] = 1} for i = 1, 200 do blend(values) end", "memory"},
      {"setmetatable({}, {__gc = function() end})", "finalizers"},
  };
  for (const auto& each : cases) {
    Interpreter lua;
    lua.Function("long", [] { return std::string(1 << 20, 'x'); });
    lua.Function("keep", [](std::vector<std::string>) {});
    lua.Function("blend", [](std::map<std::string, float>) {});
    try {
      lua.Run(each.script, "story 7");
      ADD_FAILURE() << each.script;
    } catch (const ScriptError& error) {
      // Only the beginning is compared, because a line number may follow the name.
      EXPECT_TRUE(error.Where().starts_with("story 7")) << error.what();
      EXPECT_NE(error.Why().find(each.why), std::string::npos) << error.what();
    }
  }
  // What it has let go of does not count.
  Interpreter().Run("for i = 1, 40 do local text = ('x'):rep(2^20) end assert(setmetatable({}, {__index = {a = 1}}).a == 1)", "story 8");
}

TEST(Interpreter, ValuesOutliveTheRun) {
  // Declared outside the block, so that the functions in it are called after the interpreter's own
  // scope has ended.
  std::vector<Script::Value> conditions;
  {
    Interpreter lua;
    lua.Function("branch", [&](Script::Value condition) { conditions.push_back(condition); });
    lua.Run(
        "local count = 0\n"
        "branch(function() count = count + 1; return count == 2 end)\n"
        "branch(function() return 0 end) branch(function() return 'x' end) branch(function() end)",
        "story");
  }
  // The order of these two calls matters: the function keeps its count between them, so the first
  // returns 1 == 2 and the second 2 == 2.
  EXPECT_FALSE(conditions[0]().AsCondition());
  EXPECT_TRUE(conditions[0]().AsCondition());
  // AsCondition is stricter than Lua: 0 and 'x' do not hold as conditions, though IsTruthy still
  // says yes to the 0.
  EXPECT_FALSE(conditions[1]().AsCondition());
  EXPECT_TRUE(conditions[1]().IsTruthy());
  EXPECT_FALSE(conditions[2]().AsCondition());
  EXPECT_TRUE(conditions[3]().IsNil());
  EXPECT_EQ(conditions[0], conditions[0]);
  EXPECT_FALSE(conditions[0] == conditions[1]);
  // Values serve as keys by content and type: nil is a valid key, and the number 12 is not found
  // under the text "12".
  std::unordered_map<Script::Value, int> map{{Script::Value(), 1}, {Script::Value(Script::Value::Content(12.0)), 2}};
  EXPECT_EQ(map[Script::Value()], 1);
  EXPECT_EQ(map.count(Script::Value(Script::Value::Content(std::string("12")))), 0u);
}

}  // namespace
}  // namespace Engine
