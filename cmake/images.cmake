# Icons, bitmaps and cursors are drawn as SVG and converted by the build.
#
#   orvex_add_icon(images/user.ico images/user.svg)              16, 24, 32 and 48 pixels
#   orvex_add_bitmap(images/user_16.bmp 16x15 images/user.svg)   with alpha; several drawings stand side by side
#   orvex_add_palette_bitmap(logo.bmp 91x234 256 logo.svg)       opaque, with a table of so many colours
#   orvex_add_cursor(images/drag.cur 4 2 images/drag.svg)        32 pixels, with its hot spot
#
# Call them beside the binary whose resource script uses the result. The script names it by its path from the root,
# as if it lay among the sources: IDI_USER ICON "modules/user/images/user.ico".

function(_orvex_convert_image output format options)
    set(drawings "")
    foreach(drawing IN LISTS ARGN)
        cmake_path(ABSOLUTE_PATH drawing NORMALIZE)
        list(APPEND drawings ${drawing})
    endforeach()
    set(converter ${PROJECT_SOURCE_DIR}/tools/convert-image)
    set(image ${CMAKE_CURRENT_BINARY_DIR}/${output})
    add_custom_command(OUTPUT ${image}
        COMMAND ${converter} ${format} ${image} ${options} ${drawings}
        DEPENDS ${converter} ${drawings}
        COMMENT "Drawing ${output}")

    file(GLOB_RECURSE scripts *.rc)
    set_property(SOURCE ${scripts} APPEND PROPERTY OBJECT_DEPENDS ${image})
endfunction()

function(orvex_add_icon output drawing)
    _orvex_convert_image(${output} icon "" ${drawing})
endfunction()

function(orvex_add_bitmap output size)
    _orvex_convert_image(${output} bitmap ${size} ${ARGN})
endfunction()

function(orvex_add_palette_bitmap output size colors drawing)
    _orvex_convert_image(${output} palette "${size};${colors}" ${drawing})
endfunction()

function(orvex_add_cursor output x y drawing)
    _orvex_convert_image(${output} cursor "${x};${y}" ${drawing})
endfunction()

# An administration module's four bitmaps, from console/images/KIND.svg: images/KIND_small.bmp and KIND_large.bmp for
# its objects, KIND_new.bmp and KIND_browse.bmp for its buttons.
function(orvex_add_type_images kind)
    set(family ${PROJECT_SOURCE_DIR}/console/images)
    orvex_add_bitmap(images/${kind}_small.bmp 16x15 ${family}/${kind}.svg)
    orvex_add_bitmap(images/${kind}_large.bmp 32x32 ${family}/${kind}.svg)
    foreach(button new browse)
        _orvex_convert_image(images/${kind}_${button}.bmp layers 22x22
            ${family}/${kind}.svg ${family}/${button}_badge.svg)
    endforeach()
endfunction()
