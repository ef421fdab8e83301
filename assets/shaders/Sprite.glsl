// A flat picture in the air, without light: letters, icons, shadows on the ground.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _EmissionColor 000000 1
//@ texture _BaseMap white

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec4 texel = texture(_BaseMap, Uv.xy);
    vec3 color = texel.rgb * VertexColor.rgb * BaseColor.rgb + Emission.rgb;
    return vec4(ThroughAir(color, 1.0), texel.a * VertexColor.a * BaseColor.a);
}
#endif
