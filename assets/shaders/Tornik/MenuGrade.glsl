// Takes light from the lower and upper edge of the picture, where a menu's paper lies.
//@ queue 4000
//@ blend alpha
//@ cull off
//@ depth off
//@ color _BaseColor 2B1E33 1
//@ float _Lower 0.3                    how much it takes at the lower edge; nothing from a third of the height on
//@ float _Upper 0.14                   and at the upper edge; nothing from a sixth on

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    float height = gl_FragCoord.y / Picture.y;
    float taken = _Lower * (1.0 - smoothstep(0.0, 0.3333, height)) + _Upper * smoothstep(0.8333, 1.0, height);
    return vec4(BaseColor.rgb, BaseColor.a * taken);
}
#endif
