# Tells one packer from another: what it made stays until something changes that the making hangs on.
file(GLOB_RECURSE makers CONFIGURE_DEPENDS
  ${CMAKE_SOURCE_DIR}/tools/* ${CMAKE_SOURCE_DIR}/protocol/* ${CMAKE_SOURCE_DIR}/engine/data/*Bundle* ${CMAKE_SOURCE_DIR}/engine/data/*Pack*
  ${CMAKE_SOURCE_DIR}/engine/render/Font.cpp ${CMAKE_SOURCE_DIR}/engine/render/GlyphShape.cpp ${CMAKE_SOURCE_DIR}/engine/render/ImageFile.cpp)
list(FILTER makers EXCLUDE REGEX "/tools/viewer/")
set(version ${CMAKE_BINARY_DIR}/packer-version/PackerVersion.inc)
add_custom_command(OUTPUT ${version} VERBATIM DEPENDS ${makers} ${CMAKE_SOURCE_DIR}/local/Keys.inc
  COMMAND sh -c "mkdir -p packer-version && out=$1 && shift && cat \"$@\" | sha256sum | sed 's/\\([0-9a-f]*\\).*/\"\\1\"/' > \"$out\"" sh ${version} ${makers}
    ${CMAKE_SOURCE_DIR}/local/Keys.inc)
target_sources(packer_program PRIVATE ${version})
target_include_directories(packer_program PRIVATE ${CMAKE_BINARY_DIR}/packer-version)
