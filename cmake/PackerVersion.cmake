# Tells one packer from another: what it made stays until something changes that the making hangs on.
set(makers tools/* protocol/*
  # How content is read, reckoned with and written down.
  engine/data/* engine/maths/* engine/core/Fields.* engine/core/NameId.h
  # The kinds of files: letters, pictures, meshes, motions, sounds and the walkable ground.
  engine/render/Font.* engine/render/GlyphShape.* engine/render/ImageFile.* engine/render/MeshFile.* engine/render/DrawResources.*
  engine/render/Shapes.*
  engine/animation/BoneMotion.* engine/audio/CueSheet.h engine/audio/SoundDevice.h engine/audio/Vorbis.* engine/audio/Levels.h
  engine/navigation/NavMesh.* engine/navigation/Navigation.*)
list(TRANSFORM makers PREPEND ${CMAKE_SOURCE_DIR}/)
file(GLOB_RECURSE makers CONFIGURE_DEPENDS ${makers})
list(FILTER makers EXCLUDE REGEX "/tools/viewer/")
set(version ${CMAKE_BINARY_DIR}/packer-version/PackerVersion.inc)
add_custom_command(OUTPUT ${version} VERBATIM DEPENDS ${makers} ${CMAKE_SOURCE_DIR}/local/Keys.inc
  COMMAND sh -c "mkdir -p packer-version && out=$1 && shift && cat \"$@\" | sha256sum | sed 's/\\([0-9a-f]*\\).*/\"\\1\"/' > \"$out\"" sh ${version} ${makers}
    ${CMAKE_SOURCE_DIR}/local/Keys.inc)
add_custom_target(packer_version DEPENDS ${version})

# Lets its sources include PackerVersion.inc.
function(house_packer_version target)
  target_include_directories(${target} PRIVATE ${CMAKE_BINARY_DIR}/packer-version)
  add_dependencies(${target} packer_version)
endfunction()
